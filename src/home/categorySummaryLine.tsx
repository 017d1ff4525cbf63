import type { ReactNode } from 'react';
import { type CategoryLine, getCategoryLine } from '../categories/categorySummaries.ts';
import { isOfCategory } from '../categories/deviceLists.ts';
import { DeviceMemory } from '../categories/deviceMemory.ts';
import { buildLastActivityData, type LastActivityData } from '../categories/lastActivity.ts';
import { getDeviceByCapabilityId } from '../data/domain/deviceHelpers.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import type { CategoryStatus } from '../data/storage/homepage.ts';
import { PluginBoundary, PluginView } from '../plugins/pluginBoundary.tsx';
import type { CategoryRecord, StatusOption } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import { classes } from '../ui/classes.ts';
import { Markup } from '../ui/markup.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { useToday } from '../ui/today.ts';

interface CategorySummaryLineProps {
  category: CategoryRecord;
  status?: CategoryStatus;
  deviceCount: number;
  statesLoaded: boolean;
}
/** "Today" ends by itself. */
type TimelyProps = CategorySummaryLineProps & { today: number };

interface Shown {
  line: CategoryLine;
  lastActivityData?: LastActivityData;
}

/** Options whose line tells of the latest change; for all others nobody needs to look for it. */
const tellingOfChanges: StatusOption['type'][] = ['LastActivity', 'DeviceStatus'];
/** Options whose line changes with the devices of the category alone. */
const ownDevicesOnly: StatusOption['type'][] = ['ActiveDevices', 'Warnings', 'Aggregate'];

const optionOf = (category: CategoryRecord, status: CategoryStatus | undefined): StatusOption | undefined =>
  category.StatusOptions?.Options?.[status?.StatusOption ?? ''];

function workOut(
  { category, status, deviceCount, statesLoaded }: CategorySummaryLineProps,
  memory: DeviceMemory,
): Shown {
  const option = optionOf(category, status);
  const isAsked = category.CustomSummary || tellingOfChanges.includes(option?.type);
  // A sun that the home doesn't have may stand anywhere; what has changed is told of the category alone.
  const asked = option?.type === 'DeviceStatus' ? {} : option;
  const lastActivityData = isAsked ? buildLastActivityData(category, asked, memory) : undefined;
  return {
    line: getCategoryLine(category, status, deviceCount, lastActivityData, statesLoaded, memory),
    lastActivityData,
  };
}

class SummaryLine extends StoreConnectedPage<TimelyProps> {
  readonly #memory = new DeviceMemory();
  #shown: Shown;
  /** The picture for which the line is worked out again; 0 when there is no need. */
  #frame = 0;
  #wasAway = false;

  constructor(props: TimelyProps) {
    super(props);
    this.#shown = workOut(props, this.#memory);
    this.observe('capabilityState', ({ capabilityId }) => {
      const device = capabilityId && getDeviceByCapabilityId(capabilityId);
      if (device) this.#memory.forget(device);
      else this.#memory.forgetAll();
      if (!device || this.#looksAt(device)) this.#refreshSoon();
    });
    // One of them may not answer any more.
    this.observe('devices', ({ states }) => states && this.#refreshSoon());
    // Names of devices and rooms.
    this.observe('homepage', () => {
      this.#memory.forgetAll();
      this.#refreshSoon();
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (!this.#wasAway) return;
    // Of what has changed meanwhile only the last was told.
    this.#memory.forgetAll();
    this.#refreshSoon();
  }

  override componentDidUpdate(before: TimelyProps): void {
    if (Object.keys(before).some((name) => before[name as 'category'] !== this.props[name as 'category'])) {
      this.#memory.forgetAll();
      this.#refresh();
    }
  }

  override componentWillUnmount(): void {
    cancelAnimationFrame(this.#frame);
    this.#frame = 0;
    this.#wasAway = true;
    super.componentWillUnmount();
  }

  /** In a large home nearly every event is about another category. */
  #looksAt(device: Device): boolean {
    const { category, status } = this.props;
    const { type, service } = optionOf(category, status) ?? {};
    const isOnlyOfItsOwn = !service && !category.CustomSummary && ownDevicesOnly.includes(type);
    return !isOnlyOfItsOwn || isOfCategory(device, category.CategoryId);
  }

  /** Any number of events cost one look. */
  #refreshSoon = (): void => {
    this.#frame ||= requestAnimationFrame(this.#refresh);
  };

  #refresh = (): void => {
    cancelAnimationFrame(this.#frame);
    this.#frame = 0;
    const { line } = this.#shown;
    this.#shown = workOut(this.props, this.#memory);
    const isSame = line.text === this.#shown.line.text && line.tone === this.#shown.line.tone;
    if (!isSame || this.props.category.CustomSummary) this.forceUpdate();
  };

  override render(): ReactNode {
    const { CustomSummary } = this.props.category;
    const { line, lastActivityData } = this.#shown;
    const plain = <Markup className={classes('category_line', line.tone)} text={line.text} />;
    if (!CustomSummary) return plain;
    return (
      <PluginView standIn={plain}>
        <CustomSummary
          {...this.props}
          statesLoaded={this.props.statesLoaded && !isUnread('capabilityStates')}
          lastActivityData={lastActivityData}
        >
          {plain}
        </CustomSummary>
      </PluginView>
    );
  }
}

/** What the category says of itself, kept up to date. A plug-in may say it in its own way. */
export const CategorySummaryLine = (props: CategorySummaryLineProps) => (
  <PluginBoundary>
    <SummaryLine {...props} today={useToday()} />
  </PluginBoundary>
);
