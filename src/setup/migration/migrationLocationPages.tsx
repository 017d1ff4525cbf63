/*
 * Walks the user through the locations without a type and stores a name and a type for each. The
 * list page reads them afresh on each render and leaves for '/migrationDevices' when there are
 * none. The set-up page takes the first one, keeps its values in the module's tracker, and after a
 * save moves to the next until it ends at the same address.
 */
import { changeRecord } from '../../data/domain/changeRecord.ts';
import { getLocationsWithoutType } from '../../data/domain/locationHelpers.ts';
import { renameClimateControl } from '../../devices/climateControlNames.ts';
import type { Location } from '../../records/records.ts';
import { LocationTypeSelector } from '../../settings/rooms/locationTypeSelector.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { TypeForm, TypingPage, UntypedList } from './untypedPages.tsx';

export class MigrationLocationsPage extends StoreConnectedPage {
  constructor(props: {}) {
    super(props);
    // The list isn't kept in the state, so a change in the store has to force the render.
    this.observe('locations', () => this.forceUpdate());
    // The last ones may get their type on another phone.
    this.follow(
      () => getLocationsWithoutType().length > 0,
      (hasMore) => hasMore || this.goInto('/migrationDevices'),
    );
  }

  override render() {
    const locations = getLocationsWithoutType();
    if (locations.length === 0) return null;
    return (
      <UntypedList
        things="Locations"
        names={locations.map(({ config }) => config?.name ?? '')}
        goBack={() => this.goBack()}
        next="/setupLocationType"
        skip="/migrationDevices"
      />
    );
  }
}

const tracker = new ChangeTracker({ name: '', type: '' });

export class SetupLocationTypePage extends TypingPage<Location> {
  protected override readonly tracker = tracker;
  protected override readonly choice = 'LocationType';
  protected override readonly end = '/migrationDevices';

  protected override findNext(): Location | undefined {
    // No set of settled ids as for the devices: the walk relies on a saved location no longer
    // being among those without a type.
    return getLocationsWithoutType()[0];
  }

  protected override nameOf({ config }: Location): string {
    return config?.name || coreLocalise('MigrationMyLocationTag');
  }

  protected override async save({ id, config: former }: Location): Promise<void> {
    const values = { ...tracker.currentValue };
    const room = await changeRecord('location', id, (copy) => {
      // Only name and type are replaced; the rest of the config stays. A missing config is fine,
      // as spreading undefined adds nothing.
      copy.config = { ...copy.config, ...values };
    });
    // The name before the save comes from the record that was passed in. Changing "Bath" to
    // "Bathroom" hands on the changed room and "Bath"; an unchanged name skips the call. If this
    // step fails, the whole save counts as failed, although the location is already changed.
    if (room.config.name !== former?.name) await renameClimateControl(room, former?.name);
  }

  override render() {
    const { current, pending, hasFailed } = this.state;
    if (!current) return null;
    return (
      <TypeForm
        key={current.id}
        title="MigrationSetupLocationTypeTitle"
        nameLabel="MigrationLocationNameTitle"
        tracker={tracker}
        pending={pending}
        hasFailed={hasFailed}
        onSave={() => void this.saveCurrent()}
      >
        <LocationTypeSelector
          componentName={this.choice}
          type={tracker.getCurrent('type')}
          invitation={coreLocalise('MigrationChooseLocationTypeTag')}
          onChosen={(type) => tracker.setChange('type', type)}
        />
      </TypeForm>
    );
  }
}
