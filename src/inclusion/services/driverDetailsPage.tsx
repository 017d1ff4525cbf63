/*
 * Shows one installed driver with its version, links and the settings component of its plug-in,
 * and lets the user save, update or remove it. The settings component reports changes through
 * `#onChange`, which decides whether saving is possible; `#save` then passes what the ref holds to
 * the plug-in's save function. The product and its version follow the `products` store, while the
 * plug-in stays fixed for the life of the page. Saving and removing share one failure flag, which
 * each of them clears at its start.
 */
import { cloneDeep, isEqual } from 'es-toolkit';
import { createRef } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { callPluginForPromise } from '../../data/domain/pluginCalls.ts';
import { deviceDetectionActions } from '../../data/stores/actionSets.ts';
import { PluginBoundary } from '../../plugins/pluginBoundary.tsx';
import { getProduct, getProductUid, isUpdateAvailable } from '../../plugins/productHelpers.ts';
import { uninstallProduct } from '../../plugins/productOperations.ts';
import {
  getDriverPlugin,
  getPluginText,
  getProductDetailsInfoLinks,
} from '../../plugins/servicePluginHelpers.ts';
import { getSupportedDeviceOf } from '../../plugins/supportedDeviceHelpers.ts';
import type { PluginInfo } from '../../records/inclusionDeclarations.ts';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { Product } from '../../records/records.ts';
import { coreLocalise, localise } from '../../text/localisationHelpers.ts';
import { LeaveButton } from '../../ui/dialogs/leaveButton.tsx';
import { hasUnsavedForm } from '../../ui/dialogs/unsavedForm.ts';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { InfoLinkItem } from './infoLinkItem.tsx';
import { ProductUpdateButton } from './productUpdateButton.tsx';
import { SaveDeleteButtons } from './saveDeleteButtons.tsx';

interface DriverDetailsPageProps {
  params: { type: string };
}

interface State {
  /**
   * A copy of the store's record. While there is none, no update is offered.
   */
  product?: Product;
  version: string;
  /**
   * Also tells the leave button that there are unsaved entries.
   */
  saveButtonIsEnabled: boolean;
  /** Being saved. */
  pendingState: boolean;
  /** Being removed. */
  pendingDelete: boolean;
  /** Saving or removing. */
  hasFailed: boolean;
}

const { unknownValueSign } = staticConfig.generalStatic;

/** The information that has this member: that of the first supported device with any, then the plug-in's. */
const infoWith = (plugin: PluginRecord | undefined, member: keyof PluginInfo): PluginInfo | undefined =>
  plugin && [getSupportedDeviceOf(plugin)?.PluginInfo, plugin.Info].find((info) => info?.[member]);

/** One driver, with the settings that its plug-in brings. */
export class DriverDetailsPage extends StoreConnectedPage<DriverDetailsPageProps, State> {
  /**
   * Field initialisers run in the order written, once `super` has set the props: the type has to
   * come before the plug-in, and the plug-in before its component.
   */
  readonly #type = this.props.params.type;
  /** Stays the one that the page was opened with: the settings of an updated plug-in would lack what the user has entered. */
  readonly #plugin = getDriverPlugin(this.#type);
  /**
   * Read once, so that React sees the same component type in each render and keeps the form
   * mounted with its entries.
   */
  readonly #CustomUi = infoWith(this.#plugin, 'CustomUiJsPage')?.CustomUiJsPage;
  /** The plug-in's save function reads from it what the user has entered. */
  readonly #settings = createRef<unknown>();

  constructor(props: DriverDetailsPageProps) {
    super(props);
    this.state = {
      version: unknownValueSign,
      // After a look at a choice that the settings offer, the page is made anew while that of the choice still stands.
      saveButtonIsEnabled: hasUnsavedForm(),
      pendingState: false,
      pendingDelete: false,
      hasFailed: false,
    };
    this.connect(
      'products',
      () => {
        const product = getProduct(this.#type);
        // The copy gives `isEqual` something to compare with: if the stored product were changed
        // in place, a shared reference would equal itself and the change would go unnoticed. The
        // sign for an unknown value stands in when the product or its full version is missing.
        return { product: cloneDeep(product), version: product?.state?.fullVersion ?? unknownValueSign };
      },
      (next, current) => !isEqual(next, current),
    );
  }

  /**
   * A call without argument counts as a change and enables saving. With an argument `enableButton`
   * decides: `{ enableButton: true }` enables it, `{}` disables it.
   */
  #onChange = (change?: { enableButton?: unknown }) =>
    this.setState({ saveButtonIsEnabled: !change || Boolean(change.enableButton) });

  #save = async () => {
    this.setState({ pendingState: true, hasFailed: false });
    // Looked up separately from the component, as the two members may come from different places:
    // one from the supported device, the other from the plug-in.
    const info = infoWith(this.#plugin, 'JsSaveFunction');
    try {
      if (typeof info?.JsSaveFunction === 'function') {
        // The check above doesn't carry over into the callback for the compiler, hence the second
        // `?.`. Calling it on `info` also keeps `info` as its `this`.
        const saving = callPluginForPromise(() => info.JsSaveFunction?.(this.#settings.current));
        // Gets the same promise that is awaited next, so the plug-in saves only once. It has to be
        // handed over before the wait, during which the user may leave.
        this.tellIfLeft(saving);
        await this.whileHere(saving);
        this.goBack();
      }
      // Reached with and without a save function. Without one nothing was called, and the page
      // stays open with saving disabled.
      this.setState({ pendingState: false, saveButtonIsEnabled: false });
    } catch {
      // `saveButtonIsEnabled` is left as it was, so the user can try again with the same entries.
      this.setState({ pendingState: false, hasFailed: true });
    }
  };

  #remove = async () => {
    this.setState({ pendingDelete: true, hasFailed: false });
    // Started but not yet awaited: the detected devices of this type are discarded while the
    // removal is under way, whatever its outcome will be.
    const removal = this.whileHere(uninstallProduct(this.#type));
    deviceDetectionActions.discardDetectedDevices(this.#type);
    // A falsy outcome means failure: the page stays and shows the banner. Only a success leads
    // away from it.
    if (!(await removal)) return this.setState({ pendingDelete: false, hasFailed: true });
    this.goBackTo(this.getFilteredBackUrl(['driversOverview', 'devices', 'statesOverview', 'home']));
  };

  #title(): string {
    const plugin = this.#plugin;
    // An `AppName` settles the title, and the descriptions are not consulted after it.
    if (plugin?.AppName) return localise(plugin.localization, plugin.AppName) ?? '';
    const ofDevice = plugin && getSupportedDeviceOf(plugin)?.Description;
    // The plug-in's own description goes before that of its supported device.
    return getPluginText(plugin, plugin?.Description ?? ofDevice);
  }

  override render() {
    const { product, version, saveButtonIsEnabled, pendingState, pendingDelete, hasFailed } = this.state;
    const plugin = this.#plugin;
    // Without a plug-in there is neither a title nor settings to show, so nothing is drawn.
    if (!plugin) return null;
    const CustomUi = this.#CustomUi;
    const links = getProductDetailsInfoLinks(plugin, false, true);
    // Shared by the form, the leave button and the save button. `void` drops the promise, as
    // `#save` turns a failed save into state itself.
    const save = () => void this.#save();
    return (
      <InputForm
        noButton
        disabled={!saveButtonIsEnabled || !CustomUi}
        pending={pendingState || pendingDelete}
        pendingTag={pendingDelete ? 'DeleteDriverPendingModal' : 'SavingChangesPendingModal'}
        onSave={save}
      >
        <PageHeader title={this.#title()}>
          <LeaveButton
            icon="back"
            isUnsaved={saveButtonIsEnabled}
            onSave={save}
            onLeave={() => this.goBack()}
          />
        </PageHeader>
        <MainContentFrame>
          {CustomUi && (
            <PluginBoundary>
              <CustomUi
                ref={this.#settings}
                pluginName={plugin.id}
                localisationData={plugin.localization}
                onChangeCallback={this.#onChange}
              />
            </PluginBoundary>
          )}
          <SectionHeaderSmall>{coreLocalise('ServicesVersionTag')}</SectionHeaderSmall>
          <ListItemMain>{version}</ListItemMain>
          {product && isUpdateAvailable(getProductUid(this.#type, product.version)) && (
            <ProductUpdateButton
              productType={this.#type}
              buttonName={coreLocalise('DriverUpdateButton')}
              title={coreLocalise('DriverUpdatingTag')}
              description={coreLocalise('DriverUpdateDescTag')}
            />
          )}
          {links.length > 0 && <SectionHeaderSmall>{coreLocalise('InfoTag')}</SectionHeaderSmall>}
          {links.map((link) => (
            <InfoLinkItem key={link.linkTag} link={link} />
          ))}
          {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
          <SaveDeleteButtons
            description={coreLocalise('ProductDeletionTag')}
            buttonName={coreLocalise('DriversDeleteButton')}
            saveCallback={CustomUi && !infoWith(plugin, 'NoSaveButton') ? save : undefined}
            saveDisabled={!saveButtonIsEnabled}
            deleteCallback={() => void this.#remove()}
          />
        </MainContentFrame>
      </InputForm>
    );
  }
}
