/*
 * Draws an interaction as a row of blocks: capability, devices, behaviour and value. `render`
 * hands the interaction to `#bubbles`, which decides what there is to tell; each part then checks
 * with `#shows` whether the page has come that far, and `#bubble` makes it a button, a settled
 * text or a part of a sentence. A click on a button makes the interaction the edited one and goes
 * to the page of that part. The value is worked out by the functions above the class, which reduce
 * the texts of several devices to one. The only state is whether the dialog with the devices is
 * open.
 */
import { uniq } from 'es-toolkit';
import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { getCustomNameOf } from '../../data/domain/deviceHelpers.ts';
import { getLocalizationByDeviceUid } from '../../data/domain/deviceMetadataHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { pluginActions } from '../../data/stores/actionSets.ts';
import { generateValueFunction } from '../../rules/model/behaviourDataHelpers.ts';
import type { BehaviourItem } from '../../rules/model/behaviourItem.ts';
import { isUnknown } from '../../rules/model/ruleValidity.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import {
  ScenarioCapabilityType,
  ScenarioInteractionVisibility,
} from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { LAMP_WITH_PARTS } from '../../rules/readyMade/templateTextParser.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { classes } from '../../ui/classes.ts';
import { KitModal } from '../../ui/dialogs/kitModal.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { InteractionItemList } from './interactionItemList.tsx';
import { editInteraction, type InteractionPage } from './interactionRoad.ts';
import '../../ui/lists/listItems.css';
import './interactionBlock.css';

export interface InteractionBlockProps {
  /** Without it only the placeholder shows. */
  interaction?: ScenarioInteraction;
  scenario: Scenario;
  interactionConditionVisibility: ScenarioInteractionVisibility;
  isReadonly?: boolean;
  /** What is still to be chosen. */
  showEmptySection?: boolean;
}

const { NO_VISIBLE_DEVICES, OPERATOR_UNKNOWN, SPECIAL_DEVICES_IDS, System } = staticConfig.generalStatic;
const { CAPABILITY, CAPABILITY_AND_DEVICES, CAPABILITY_DEVICE_AND_BEHAVIOUR } = ScenarioInteractionVisibility;
const { CAPABILITY_DEVICE_BEHAVIOUR_AND_VALUE } = ScenarioInteractionVisibility;

const specialDevices: string[] = Object.values(SPECIAL_DEVICES_IDS);
/** Nothing to choose between: their only behaviour is to send, or to be started. */
const withoutChoice: string[] = [
  SPECIAL_DEVICES_IDS.ViaUiId,
  SPECIAL_DEVICES_IDS.EMAIL_ID,
  SPECIAL_DEVICES_IDS.SMS_ID,
  SPECIAL_DEVICES_IDS.PUSH_NOTIFICATION_ID,
];

/** How a rule reads that isn't edited: below its topic one sentence, in which the device stands out. */
type Mark = 'topic' | 'device' | 'unknown';

/**
 * The name in the device cache goes first, so a renamed device shows its present name. The label
 * in the rule serves for ids that the cache doesn't know.
 */
const nameOf = ({ id, label }: ScenarioDeviceModel): string => {
  const device = entityCache.devices.get(id);
  return device ? getCustomNameOf(device) : label;
};

/** "Is opened" leaves nothing to choose. */
const hasEditor = (behaviour: BehaviourItem): boolean =>
  behaviour.hasValueEditPage || behaviour.advancedSettings.some(({ jsControl }) => jsControl);

/**
 * Such a lamp may hold a value for each part, so even a single text doesn't tell the whole.
 * Behaviours with one of the two words in their id are exempt. Needs a behaviour with an item.
 */
function hasValuePerPart({ devices, behaviour }: ScenarioInteraction): boolean {
  const { id = '' } = behaviour!.item!;
  return (
    devices.some(({ deviceUid }) => deviceUid === LAMP_WITH_PARTS) &&
    !id.includes('StateChanges') &&
    !id.includes('DimmingWhenOff')
  );
}

/**
 * Needs a behaviour with an item, which `#bubbles` checks before it asks for the value. Where both
 * records have the same button, the one from `buttonValues` wins.
 */
function valueTextFor(interaction: ScenarioInteraction, device: ScenarioDeviceModel): string {
  const { id, ruleId, capability, behaviour } = interaction;
  return generateValueFunction(
    device.deviceUid,
    capability?.nameId,
    behaviour!.behaviourType,
    behaviour!.item!.id,
    getLocalizationByDeviceUid(device.deviceUid),
    // Buttons that were stored stand apart alone, those just changed among the values, too.
    { ...behaviour!.getDataValue(device.id), ...behaviour!.dataValue.buttonValues?.[device.id] },
    { deviceId: device.id, ruleId, interactionId: id },
  );
}

/**
 * Values 21 and 22 leave two texts and give the summary; 21 and 21 leave one, which is shown as it
 * is. An undefined `deviceByDeviceSelected` counts as true.
 */
function valueTextOf(interaction: ScenarioInteraction): string {
  const { devices, deviceByDeviceSelected = true, behaviour } = interaction;
  const isSet = hasEditor(behaviour!);
  // With one value for all, or nothing to set, the first device speaks for the others.
  const told = isSet && deviceByDeviceSelected ? devices : devices.slice(0, 1);
  const texts = uniq(told.map((device) => valueTextFor(interaction, device)));
  // An empty string comes out when there are no devices; `#value` then draws nothing.
  return texts.length > 1 || (isSet && hasValuePerPart(interaction))
    ? coreLocalise('CustomScenario_MultipleValues')
    : (texts[0] ?? '');
}

/** One trigger, condition or action: what it is about, which devices, what they do, and the value. */
export class InteractionBlock extends PromiseTrackingPage<
  InteractionBlockProps,
  { areDevicesShown: boolean }
> {
  constructor(props: InteractionBlockProps) {
    super(props);
    this.state = { areDevicesShown: false };
  }

  /**
   * Strictly greater: the page on which a part is chosen doesn't show that part yet, only the ones
   * before it.
   */
  #shows(level: number): boolean {
    return this.props.interactionConditionVisibility > level;
  }

  /**
   * For rules that are only read, and for an unknown behaviour in the editor as well.
   */
  #filled(text: ReactNode, mark?: Mark): ReactNode {
    const { isPredefinedScenario } = this.props.scenario;
    return (
      <span className={classes('scenario_block filled', mark, !isPredefinedScenario && 'bg_color_midnight')}>
        {text}
      </span>
    );
  }

  /**
   * Leads to its page, unless a template has settled it or the rule is only read. The pages of ready-made rules know
   * only what the template tells of.
   */
  #bubble(text: ReactNode, page: InteractionPage, isSettled: boolean, mark?: Mark): ReactNode {
    const { isReadonly, scenario, interaction } = this.props;
    // Has to come before the settled case: a read rule gets its sentence style here, while a part
    // that is settled even then falls through to the plain span.
    if (isReadonly && !isSettled) return this.#filled(text, mark);
    // In a ready-made rule, an interaction that the template doesn't tell of can't be opened from
    // here.
    const isAdded = scenario.isPredefinedScenario && !scenario.isToldByTemplate(interaction!);
    if (isSettled || isAdded) return <span className={classes('scenario_block', mark)}>{text}</span>;
    // `editInteraction` runs at the click, not at drawing, because it replaces the interaction
    // being edited. It returns the route to go to.
    const edit = () => this.goTo(editInteraction(interaction!, page));
    return (
      <button type="button" className="scenario_block editable" onClick={edit}>
        {text}
      </button>
    );
  }

  #capability({ capability }: ScenarioInteraction): ReactNode {
    if (!capability || !this.#shows(CAPABILITY)) return null;
    const { isReadonly, scenario } = this.props;
    // Settled in the editor only. When the rule is read, the name has to reach `#filled` to be
    // drawn as the topic.
    const isSettled = !isReadonly && scenario.isPredefinedScenario;
    return this.#bubble(capability.name, 'specifyCapability', isSettled, 'topic');
  }

  /**
   * One device is told by its name, several by their number, as in "2 devices". The special cases
   * apply to a single device only.
   */
  #devices({ capability, devices, deviceReadOnly }: ScenarioInteraction): ReactNode {
    const [device] = devices;
    if (!device || !this.#shows(CAPABILITY_AND_DEVICES)) return null;
    const { nameId = '' } = capability ?? {};
    if (devices.length === 1) {
      // Comes before the special devices, as the members of `withoutChoice` are among those too
      // and would otherwise be told as "here".
      if (NO_VISIBLE_DEVICES.includes(nameId) || withoutChoice.includes(nameId)) return null;
      if (specialDevices.includes(nameId)) {
        // Passed as settled, so it is never a button, whoever looks at the rule.
        return this.#bubble(coreLocalise('CustomScenarioDevicesNotApplicableTag'), 'specifyDevices', true);
      }
      // Which devices there are to choose from depends on what an unknown part is to be instead.
      return this.#bubble(
        nameOf(device),
        capability ? 'specifyDevices' : 'specifyCapability',
        deviceReadOnly,
        'device',
      );
    }
    const text = `${devices.length} ${coreLocalise('CustomScenario_Devices')}`;
    return (
      <>
        {this.#bubble(text, 'specifyDevices', deviceReadOnly, 'device')}{' '}
        {this.props.isReadonly && !deviceReadOnly && (
          <button
            type="button"
            className="scenario_block overlay_button"
            aria-label={text}
            onClick={() => this.setState({ areDevicesShown: true })}
          >
            {'\u00a0'}
          </button>
        )}
      </>
    );
  }

  #behaviour(interaction: ScenarioInteraction, isSupported: boolean): ReactNode {
    if (!this.#shows(CAPABILITY_DEVICE_AND_BEHAVIOUR)) return null;
    const { isReadonly, scenario } = this.props;
    const { behaviour, scenarioCapabilityType, isLost } = interaction;
    // Triggers have the type `CONDITION` too, so only actions go to `specifyAction`.
    const page =
      scenarioCapabilityType === ScenarioCapabilityType.CONDITION ? 'specifyBehaviour' : 'specifyAction';
    if (isSupported) {
      return this.#bubble(behaviour!.item!.name, page, !isReadonly && scenario.isPredefinedScenario);
    }
    // Chooses both texts of the tooltip: a lost interaction gets `LostConditionTextTag` and
    // `LostConditionTitleTag`.
    const reason = isLost ? 'LostCondition' : 'NotSupportedBehaviour';
    return (
      <>
        {this.#filled(coreLocalise(OPERATOR_UNKNOWN), 'unknown')}
        {!isReadonly && (
          <button
            type="button"
            className="tooltip_overlay_button button_icon"
            onClick={() =>
              pluginActions.showDeviceTooltip({
                tooltipText: `${reason}TextTag`,
                tooltipTitle: `${reason}TitleTag`,
              })
            }
          >
            <SvgIcon iconName={System.Tooltip} altText={`${reason}TitleTag`} />
          </button>
        )}
      </>
    );
  }

  #value(interaction: ScenarioInteraction): ReactNode {
    if (!this.#shows(CAPABILITY_DEVICE_BEHAVIOUR_AND_VALUE)) return null;
    const text = valueTextOf(interaction);
    // An empty text is returned as it is, and React draws nothing for it.
    return text && this.#bubble(text, 'specifyBehaviourValue', interaction.behaviourValueReadOnly);
  }

  #bubbles(interaction: ScenarioInteraction): ReactNode {
    const { capability, behaviour } = interaction;
    // An item without any fields counts as no behaviour. The methods below rely on this when they
    // read `item` without a check.
    const hasBehaviour = Object.keys(behaviour?.item ?? {}).length > 0;
    // Leaves out the behaviour alone: a notice still shows its value, which is what it says.
    const hasChoice = !withoutChoice.includes(capability?.nameId ?? '');
    // An unknown interaction shows no value, since its behaviour can't be relied on to explain
    // one.
    const isSupported = !isUnknown(interaction);
    return (
      <>
        {this.#capability(interaction)} {this.#devices(interaction)}{' '}
        {hasBehaviour && hasChoice && this.#behaviour(interaction, isSupported)}{' '}
        {hasBehaviour && isSupported && this.#value(interaction)}
      </>
    );
  }

  override render() {
    const { interaction, showEmptySection } = this.props;
    // Without an interaction the list is empty and only the placeholder can show.
    const items = interaction?.devices.map(({ id }) => id) ?? [];
    const hide = () => this.setState({ areDevicesShown: false });
    return (
      <div className="list_item scenario_block_area">
        {interaction && this.#bubbles(interaction)}
        {showEmptySection && <span className="scenario_block unfilled">{'\u00a0'}</span>}
        <KitModal show={this.state.areDevicesShown} backdrop="static" onHide={hide}>
          <KitModal.Header closeButton>
            <KitModal.Title>{coreLocalise('DevicesTag')}</KitModal.Title>
          </KitModal.Header>
          <KitModal.Body>
            <InteractionItemList data={{ items, type: 'devices' }} />
          </KitModal.Body>
        </KitModal>
      </div>
    );
  }
}
