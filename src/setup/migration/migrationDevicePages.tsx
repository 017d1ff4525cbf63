/*
 * Walks the user through the devices that came without a type and stores a name, a category and a
 * type for each. The list page follows the devices store and leaves for '/finishMigration' once
 * nothing is left; its buttons lead into the set-up page or past it. The set-up page takes the
 * first open device, edits it through the module's tracker, saves it and takes the next. Both
 * pages share the set of settled ids: building the list page clears it, a save adds to it, and the
 * search for the next device leaves out what is in it.
 */
import { changeRecord } from '../../data/domain/changeRecord.ts';
import { getLocalizedTypeCategoriesAndTypesForDevice } from '../../data/domain/deviceCategoryHelpers.ts';
import { getDevicesWithoutType } from '../../data/domain/deviceOperations.ts';
import { getLocationNameOf } from '../../data/domain/locationHelpers.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import type { Device } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ChildPanelSelector } from '../../ui/choices/childPanelSelector.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { TypeForm, TypingPage, UntypedList } from './untypedPages.tsx';

/** Devices that are meant to be "other": by their tags they look like those that were never asked about. */
const settled = new Set<string>();

/**
 * Without this filter a device saved as "other" would come up first again after its save, and the
 * walk would not get past it.
 */
const openDevices = (): Device[] =>
  getDevicesWithoutType(Object.values(getStore('devices').state.devices)).filter(
    ({ id }) => !settled.has(id),
  );

export class MigrationDevicesPage extends StoreConnectedPage<{}, { devices: Device[] }> {
  constructor(props: {}) {
    super(props);
    // A new visit to the list starts afresh, so a device settled earlier may be asked about again
    // if it still counts as untyped. The list itself doesn't look at the set.
    settled.clear();
    this.connect('devices', ({ devices }) => ({ devices: getDevicesWithoutType(Object.values(devices)) }));
    // The last ones may get their type on another phone.
    this.follow(
      () => this.state.devices.length > 0,
      (hasMore) => hasMore || this.goInto('/finishMigration'),
    );
  }

  override render() {
    const { devices } = this.state;
    // Nothing to draw here: the page is already on its way to '/finishMigration'.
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

const tracker = new ChangeTracker({ name: '', typeCategory: '', type: '' });

export class SetupDeviceTypePage extends TypingPage<Device> {
  protected override readonly tracker = tracker;
  protected override readonly choice = 'DeviceType';
  protected override readonly end = '/finishMigration';

  protected override findNext(): Device | undefined {
    // Reads the store at the time of the call. With A, B and C untyped and A settled, it gives B.
    return openDevices()[0];
  }

  protected override nameOf({ config }: Device): string {
    // An empty name gets the default too, which '??' would let through.
    return config.name || coreLocalise('MigrationMyDeviceTag');
  }

  protected override async save({ id }: Device): Promise<void> {
    // Taken out before the wait, so a later change in the tracker can't alter what is written.
    const { name, typeCategory, type } = tracker.currentValue;
    await changeRecord('device', id, (device) => {
      device.config.name = name;
      device.tags = { ...device.tags, typeCategory, type };
    });
    // Comes after the change, so a device whose save failed stays open, and before the base page
    // looks for the next one.
    settled.add(id);
  }

  override render() {
    const { current: device, pending, hasFailed } = this.state;
    if (!device) return null;
    const items = getLocalizedTypeCategoriesAndTypesForDevice(device).map(({ value, label, types }) => ({
      id: value,
      label: label ?? value,
      children: types.map((each) => ({ id: each.value, label: each.label ?? each.value, icon: each.icon })),
    }));
    return (
      <TypeForm
        key={device.id}
        title="MigrationSetupDeviceTypeTitle"
        nameLabel="MigrationDeviceNameTitle"
        tracker={tracker}
        pending={pending}
        hasFailed={hasFailed}
        onSave={() => void this.saveCurrent()}
      >
        <ListItemMain title={coreLocalise('MigrationLocationNameTitle')}>
          <p>{getLocationNameOf(device) ?? coreLocalise('NoLocationSet')}</p>
        </ListItemMain>
        <ChildPanelSelector
          componentName={this.choice}
          items={items}
          selectedItem={tracker.getCurrent('typeCategory')}
          selectedChildItem={tracker.getCurrent('type')}
          backPageTitle={coreLocalise('MigrationDeviceTypeTitle')}
          sectionHeader={coreLocalise('MigrationDeviceTypeTitle')}
          newItemHeader={coreLocalise('MigrationChooseDeviceTypeTag')}
          hideChildArrow
          onSelection={({ parentId = '', childId }) => {
            // Category and type are set together, so the stored type belongs to the stored
            // category.
            tracker.setChange('typeCategory', parentId);
            tracker.setChange('type', childId);
          }}
        />
      </TypeForm>
    );
  }
}
