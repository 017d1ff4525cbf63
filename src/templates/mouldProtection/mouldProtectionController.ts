/*
 * Runs the wizard that protects a room from mould: it holds the order of the pages, offers the
 * devices for each role and turns the view model into a scenario. The pages choose a fan, then a
 * device for inside and one for outside. Another page is put in when the user is to be notified.
 * The choice of the fan affects later steps, as it sets the order of the inside devices and the
 * link for saving. A state device may have to be added on saving, after which the scenario is
 * built again with that device.
 */
import { sortBy } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { getDevice } from '../../data/domain/deviceOperations.ts';
import { actions } from '../../data/stores/actionSets.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { getStoreScenario } from '../../rules/scenarioService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { type DevicesObject, TemplateWizardController } from '../templateWizardController.ts';
import type { WizardEntry } from '../wizardEntry.ts';
import { mouldProtectionConverter } from './mouldProtectionConverter.ts';
import { MouldProtectionEditControl } from './mouldProtectionEditControl.tsx';
import { type MouldProtectionDevice, mouldProtectionHelpers } from './mouldProtectionHelpers.ts';
import { MouldProtectionSummary } from './mouldProtectionSummary.tsx';
import type { MouldProtectionViewModel } from './mouldProtectionViewModel.ts';

const { MOULD_PROTECTION_LOCATION_TYPE, mouldConverterDeviceKeys } = staticConfig.generalStatic;
/**
 * These values serve twice: they tell the roles apart in getDevicesObject and are part of the text
 * tags there. Changing one also changes which texts are looked up.
 */
const { Fan, Inside, Outside } = MOULD_PROTECTION_LOCATION_TYPE;

const templateId = 'MouldProtection';
const saveLink = '/updateAbstractScenario/MouldProtection/save';
/**
 * Index 4 is the place after the outside device, where the metadata page stands as long as there
 * is no notification.
 */
const notificationPage = { index: 4, link: '/mouldProtectionSetUpNotification' };

/** Both readings are needed to tell how much water is in the air. */
const measuring =
  (...classes: string[]) =>
  ({ capabilities }: MouldProtectionDevice): boolean =>
    classes.every((nameId) => capabilities.some((capability) => capability.nameId === nameId));

export class MouldProtectionController extends TemplateWizardController<MouldProtectionViewModel> {
  /**
   * If the view is missing or has no getAction, the whole chain ends as undefined, which counts as
   * no notification and gives four steps.
   */
  constructor(viewModel: MouldProtectionViewModel) {
    // A page whose scenario is gone has no view, or another template's.
    const hasNotification = Boolean(viewModel?.getAction?.().notification);
    // Needed before super, since it goes into the step count as well as into the metadata link.
    // That is also why the parameter is read above and not this.viewModel.
    const numberOfSteps = hasNotification ? 5 : 4;
    super({
      viewModel,
      templateId,
      title: coreLocalise('MouldProtectionTitleTag'),
      numberOfSteps,
      links: [
        '/browsingByCategory',
        '/mouldProtectionSelectFan',
        '/mouldProtectionSelectDeviceForInside',
        '/mouldProtectionSelectDeviceForOutside',
        `/abstractScenarioMetadata/MouldProtection/${numberOfSteps}`,
        saveLink,
      ],
      editLocationLink: '/abstractScenarioEditLocation/MouldProtection',
      summaryViewPlaceholderControl: MouldProtectionSummary,
      editPlaceholderControl: MouldProtectionEditControl,
    });
    // Has to wait until super has taken over the links and the view model, as it works on both.
    if (hasNotification) this.setNotificationPage('add');
  }

  /** Without a fan the page that saves has to wait for the state device. */
  override getNextLink(): string | undefined {
    // Only the saving link is extended, to "/updateAbstractScenario/MouldProtection/save/true".
    // The comparison is exact, so the list of links has to use the same constant.
    const link = super.getNextLink();
    return link === saveLink && !this.viewModel.getAction().fan ? `${link}/true` : link;
  }

  /**
   * May be called repeatedly in either mode: the link at the index is checked first, so the page
   * is neither inserted twice nor another page removed in its place. Adding keeps a notification
   * that already exists. Undoing takes out the page only and leaves the notification in the
   * action.
   */
  setNotificationPage(mode: 'add' | 'undo' = 'add'): void {
    const { index, link } = notificationPage;
    const isThere = this.getLinkAt(index) === link;
    if (mode === 'undo') {
      if (isThere) this.removeLinkAt(index);
      return;
    }
    this.viewModel.action.notification ??= mouldProtectionHelpers.getNotification();
    if (!isThere) this.insertLinkAt(index, link);
  }

  getFans(): MouldProtectionDevice[] {
    return mouldProtectionHelpers.getFans();
  }
  /** Those in the room of the fan come first: the first one is chosen without being asked for. */
  getInsideDevices(): MouldProtectionDevice[] {
    // Without a fan, or if its device isn't found, there is no location and the devices keep the
    // order they came in.
    const { fan } = this.viewModel.getAction();
    const location = fan && getDevice(fan.id)?.location;
    const devices = mouldProtectionHelpers
      .getInsideDevices(location)
      .filter(measuring('ActualTemperature', 'Humidity'));
    // False sorts before true, and equal entries keep their order. If only the second of three
    // devices is in the room of the fan, the result is second, first, third.
    const isElsewhere = ({ id }: MouldProtectionDevice) => getDevice(id)?.location !== location;
    return location ? sortBy(devices, [isElsewhere]) : devices;
  }
  /**
   * Outdoor devices have a temperature class of their own, so the inside filter can't be reused
   * for them.
   */
  getOutsideDevices(): MouldProtectionDevice[] {
    return mouldProtectionHelpers
      .getOutsideDevices()
      .filter(measuring('ActualTemperatureOutside', 'Humidity'));
  }

  /**
   * A state device is requested only when really saving, with a notification and no state chosen
   * yet. Other calls merely convert the view model and have no such effect. The scenario returned
   * here is built right after the request, from the view model as it then is.
   */
  getScenario(isSaving = false): Scenario {
    const { viewModel } = this;
    if (isSaving && viewModel.getAction().notification && !viewModel.selectedVariableActuator) {
      actions.addMouldProtectionState();
    }
    return mouldProtectionConverter.toScenario(viewModel);
  }

  /**
   * Takes the first actuator found for the id and keeps it in the view model, so a later save
   * doesn't request another one. If none is found, the selection becomes undefined.
   */
  override getScenarioWithVariableActuator(deviceId: string): Scenario {
    [this.viewModel.selectedVariableActuator] = mouldProtectionHelpers.getVariableActuators(deviceId);
    return mouldProtectionConverter.toScenario(this.viewModel);
  }

  /**
   * The location selected in the view model decides which role is being edited. The same list
   * serves as the selected and as all devices. With no location, or an unknown one, the result has
   * empty texts and no devices.
   */
  override getDevicesObject(): DevicesObject {
    const location = this.viewModel.getSelectedLocations();
    const choice = (role: string, devices: MouldProtectionDevice[]) => ({
      title: coreLocalise(`MouldReductionSelect${role}HeaderTag`),
      description: coreLocalise(`MouldReductionSelect${role}DescriptionTag`),
      location: location as DevicesObject['location'],
      selectedDevices: devices,
      allDevices: devices,
    });
    switch (location?.locationId) {
      case Fan:
        return choice(Fan, this.getFans());
      case Inside:
        return choice(Inside, this.getInsideDevices());
      case Outside:
        return choice(Outside, this.getOutsideDevices());
      default:
        return { title: '', description: '', selectedDevices: [], allDevices: [] };
    }
  }
}

export const MouldProtectionWizardEntry: WizardEntry = {
  templateId,
  // Without a stored scenario the converter gets undefined for both arguments. Otherwise the rules
  // are left out of the converted scenario and handed over in their stored form as the second
  // argument.
  getView: (stored) =>
    mouldProtectionConverter.toViewModel(
      stored &&
        getStoreScenario(stored, { ignoreRules: true, tags: Object.values(mouldConverterDeviceKeys) }),
      stored?.rules,
    ),
  createController: (view) => new MouldProtectionController(view as MouldProtectionViewModel),
};
