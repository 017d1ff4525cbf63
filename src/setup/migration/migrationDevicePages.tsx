import { getLocalizedTypeCategoriesAndTypesForDevice } from '../../data/domain/deviceCategoryHelpers.ts';
import { getDevice, getDevicesWithoutType, putDevice } from '../../data/domain/deviceOperations.ts';
import { getLocationNameForDevice } from '../../data/domain/locationHelpers.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import type { Device } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ChildPanelSelector } from '../../ui/choices/childPanelSelector.tsx';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { TypeForm, UntypedList } from './untypedPages.tsx';

/** Devices that are meant to be "other": by their tags they look like those that were never asked about. */
const settled = new Set<string>();

const openDevices = (): Device[] =>
  getDevicesWithoutType(Object.values(getStore('devices').state.devices)).filter(
    ({ id }) => !settled.has(id),
  );

export class MigrationDevicesPage extends StoreConnectedPage<{}, { devices: Device[] }> {
  constructor(props: {}) {
    super(props);
    settled.clear();
    this.connect('devices', ({ devices }) => ({ devices: getDevicesWithoutType(Object.values(devices)) }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.state.devices.length === 0) this.goTo('/finishMigration');
  }

  override render() {
    const { devices } = this.state;
    if (devices.length === 0) return null;
    return (
      <UntypedList
        things="Devices"
        names={devices.map(({ config }) => config.name ?? '')}
        goBack={() => this.goBackTo(this.getBackUrl('/migrationDevices'))}
        next="/setupDeviceType"
        skip="/finishMigration"
      />
    );
  }
}

const choice = 'DeviceType';

/** The choice of a type is a page of its own. */
const tracker = new ChangeTracker({ name: '', typeCategory: '', type: '' });

/** One device after the other gets its type. */
export class SetupDeviceTypePage extends PromiseTrackingPage<{}, { device?: Device; pending: boolean }> {
  constructor(props: {}) {
    super(props);
    this.state = { device: this.#next(), pending: false };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (!this.state.device) this.goTo('/finishMigration');
  }

  #next(): Device | undefined {
    const device = openDevices()[0];
    if (device && tracker.claim(device.id)) {
      SelectionComponentStore.deleteComponent(choice);
      tracker.setDefault({ name: device.config.name || coreLocalise('MigrationMyDeviceTag') });
    }
    return device;
  }

  #save = async () => {
    const device = this.state.device!;
    const { name, typeCategory, type } = tracker.currentValue;
    this.setState({ pending: true });
    // Copies: a save that fails would look like one that didn't.
    await this.watch(
      putDevice({
        ...device,
        config: { ...device.config, name },
        tags: { ...device.tags, typeCategory, type },
      }),
    );
    const saved = getDevice(device.id);
    if (saved?.config.name === name && saved.tags?.type === type) settled.add(device.id);
    const next = this.#next();
    if (next) this.setState({ device: next, pending: false });
    else this.goTo('/finishMigration');
  };

  override render() {
    const { device, pending } = this.state;
    if (!device) return null;
    const { name, typeCategory, type } = tracker.currentValue;
    const items = getLocalizedTypeCategoriesAndTypesForDevice(device).map(({ value, label, types }) => ({
      id: value,
      label: label ?? value,
      children: types.map((each) => ({ id: each.value, label: each.label ?? each.value, icon: each.icon })),
    }));
    return (
      <TypeForm
        title="MigrationSetupDeviceTypeTitle"
        nameLabel="MigrationDeviceNameTitle"
        name={name}
        onName={(value) => {
          tracker.setChange('name', value);
          this.forceUpdate();
        }}
        canSave={Boolean(name && type)}
        pending={pending}
        onSave={() => void this.#save()}
      >
        <ListItemMain title={coreLocalise('MigrationLocationNameTitle')}>
          <p>{getLocationNameForDevice(device) ?? coreLocalise('NoLocationSet')}</p>
        </ListItemMain>
        <ChildPanelSelector
          key={device.id}
          componentName={choice}
          items={items}
          selectedItem={typeCategory}
          selectedChildItem={type}
          backPageTitle={coreLocalise('MigrationDeviceTypeTitle')}
          sectionHeader={coreLocalise('MigrationDeviceTypeTitle')}
          itemPageTitle={coreLocalise('MigrationDeviceTypeTitle')}
          newItemHeader={coreLocalise('MigrationChooseDeviceTypeTag')}
          hideChildArrow
          onSelection={({ parentId = '', childId }) => {
            tracker.setChange('typeCategory', parentId);
            tracker.setChange('type', childId);
          }}
        />
      </TypeForm>
    );
  }
}
