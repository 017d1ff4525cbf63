import { staticConfig } from '../../config/staticConfig.ts';
import { addLocation } from '../../data/domain/deviceLocationHelpers.ts';
import { getLocationsWithoutType } from '../../data/domain/locationHelpers.ts';
import type { Location } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ChildPanelSelector } from '../../ui/choices/childPanelSelector.tsx';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { TypeForm, UntypedList } from './untypedPages.tsx';

export class MigrationLocationsPage extends PromiseTrackingPage {
  readonly #locations = getLocationsWithoutType();

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.#locations.length === 0) this.goInto('/migrationDevices');
  }

  override render() {
    if (this.#locations.length === 0) return null;
    return (
      <UntypedList
        things="Locations"
        names={this.#locations.map(({ config }) => config?.name ?? '')}
        goBack={() => this.goBack()}
        next="/setupLocationType"
        skip="/migrationDevices"
      />
    );
  }
}

const choice = 'LocationType';
const group = 'SelectLocationType';

/** The choice of a type is a page of its own. */
const tracker = new ChangeTracker({ name: '', type: '' });

/** One room after the other gets its type. */
export class SetupLocationTypePage extends PromiseTrackingPage<
  {},
  { location?: Location; pending: boolean }
> {
  constructor(props: {}) {
    super(props);
    this.state = { location: this.#next(), pending: false };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (!this.state.location) this.goTo('/migrationDevices');
  }

  #next(): Location | undefined {
    const location = getLocationsWithoutType()[0];
    if (location && tracker.claim(location.id)) {
      SelectionComponentStore.deleteComponent(choice);
      tracker.setDefault({ name: location.config?.name || coreLocalise('MigrationMyLocationTag') });
    }
    return location;
  }

  #save = async () => {
    const { name, type } = tracker.currentValue;
    this.setState({ pending: true });
    await this.watch(addLocation({ id: this.state.location!.id, name, type }));
    const location = this.#next();
    if (location) this.setState({ location, pending: false });
    else this.goTo('/migrationDevices');
  };

  override render() {
    const { location, pending } = this.state;
    if (!location) return null;
    const { name, type } = tracker.currentValue;
    const children = staticConfig.locationTypes.map((id) => ({ id, label: coreLocalise(id) }));
    return (
      <TypeForm
        title="MigrationSetupLocationTypeTitle"
        nameLabel="MigrationLocationNameTitle"
        name={name}
        onName={(value) => {
          tracker.setChange('name', value);
          this.forceUpdate();
        }}
        canSave={Boolean(name && type)}
        pending={pending}
        onSave={() => void this.#save()}
      >
        <ChildPanelSelector
          key={location.id}
          componentName={choice}
          items={[{ id: group, label: coreLocalise(group), children }]}
          selectedItem={group}
          selectedChildItem={type}
          backPageTitle={coreLocalise('LocationType')}
          sectionHeader={coreLocalise('LocationTypeTag')}
          itemPageTitle={coreLocalise('LocationTypes')}
          newItemHeader={coreLocalise('MigrationChooseLocationTypeTag')}
          hideCollapsible
          hideChildArrow
          hideChildItemIcon
          onSelection={({ childId }) => tracker.setChange('type', childId)}
        />
      </TypeForm>
    );
  }
}
