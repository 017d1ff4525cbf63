/*
 * Shows the catalogue of devices in groups that open and close, and leads from a chosen entry to
 * the intro step for its plug-in and device. The groups are worked out from the catalogue in each
 * render, while the state holds which of them are open. Before the page is left for the intro, the
 * open groups go to `scenarioData`, where the next instance picks them up.
 */
import { entityCache } from '../data/storage/entityCache.ts';
import { deviceDetectionActions } from '../data/stores/actionSets.ts';
import { getLocalizedPluginDeviceCategory, readEntryId } from '../plugins/deviceCatalogue.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import type { SelectionParent } from '../ui/choices/selectionComponentStore.ts';
import { ListItemInfo } from '../ui/lists/listItems.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MultiplePanelsPage } from '../ui/pages/multiplePanelsPage.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { stepPath } from './inclusionPaths.ts';

interface State {
  /** Ids of the open groups. */
  expanded: string[];
  /**
   * Not read in `render`: it is held so that a change in the store brings a new render, and with
   * it new groups.
   */
  plugins: PluginRecord[];
}

const { scenarioData } = entityCache;
const openGroups = 'SelectDeviceCategory';

const getGroups = (): SelectionParent[] =>
  getLocalizedPluginDeviceCategory().map(({ id, label = '', children }) => ({
    id,
    label,
    children: children.map((child) => ({ ...child, label: child.label ?? '' })),
  }));

/** Everything that can be added, by kind. */
export class SelectDeviceCategoryPage extends StoreConnectedPage<object, State> {
  constructor(props: object) {
    super(props);
    // Takes what `#choose` has stored; when there is nothing, all groups start closed.
    this.state = { expanded: scenarioData.popObject(openGroups) ?? [], plugins: [] };
    // Further plug-ins come in the background after the start.
    this.connect('devices', ({ plugins }) => ({ plugins }), ifChanged);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Runs on every mount, so also when the user comes back here from a later step.
    deviceDetectionActions.deviceInclusionFinished();
  }

  /**
   * Several groups can be open at once: with `a` open, a click on `b` gives `a, b`, and another on
   * `a` leaves `b`.
   */
  #toggle = ({ id }: SelectionParent): void =>
    this.setState(({ expanded }) => ({
      expanded: expanded.includes(id) ? expanded.filter((open) => open !== id) : [...expanded, id],
    }));

  #choose = (_group: string, entry: string) => {
    const { pluginId, deviceUid } = readEntryId(entry);
    // Has to come before `goTo`, because the state is lost with the page.
    scenarioData.addOrUpdateObject(openGroups, [...this.state.expanded]);
    this.goTo(stepPath('deviceIntro', pluginId, deviceUid));
  };

  override render() {
    const { expanded } = this.state;
    // One open group is enough to change the title and the hint from choosing a category to
    // choosing a device.
    const isOpen = expanded.length > 0;
    return (
      <>
        <Header
          localisedTitle={coreLocalise(isOpen ? 'selectDevice' : 'selectDeviceCategory')}
          onClick={() => this.goBackTo('/addDevice')}
        />
        <MainContentFrame>
          <ListItemInfo>
            {coreLocalise(isOpen ? 'selectDeviceDesc' : 'selectDeviceCategoryDesc')}
          </ListItemInfo>
          <MultiplePanelsPage
            items={getGroups()}
            expandedCategories={expanded}
            toggleExpand={this.#toggle}
            onItemSelected={this.#choose}
          />
        </MainContentFrame>
      </>
    );
  }
}
