import { staticConfig } from '../../config/staticConfig.ts';
import { addLocation } from '../../data/domain/deviceLocationHelpers.ts';
import { getLocationsWithoutType } from '../../data/domain/locationHelpers.ts';
import type { Location } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ChildPanelSelector } from '../../ui/choices/childPanelSelector.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { TypeForm, TypingPage, UntypedList } from './untypedPages.tsx';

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

const group = 'SelectLocationType';
const tracker = new ChangeTracker({ name: '', type: '' });

export class SetupLocationTypePage extends TypingPage<Location> {
  protected override readonly tracker = tracker;
  protected override readonly choice = 'LocationType';
  protected override readonly end = '/migrationDevices';

  protected override findNext(): Location | undefined {
    return getLocationsWithoutType()[0];
  }

  protected override nameOf({ config }: Location): string {
    return config?.name || coreLocalise('MigrationMyLocationTag');
  }

  protected override save({ id }: Location): Promise<unknown> {
    return addLocation({ id, ...tracker.currentValue });
  }

  override render() {
    const { current, pending } = this.state;
    if (!current) return null;
    const children = staticConfig.locationTypes.map((id) => ({ id, label: coreLocalise(id) }));
    return (
      <TypeForm
        key={current.id}
        title="MigrationSetupLocationTypeTitle"
        nameLabel="MigrationLocationNameTitle"
        tracker={tracker}
        pending={pending}
        onSave={() => void this.saveCurrent()}
      >
        <ChildPanelSelector
          componentName={this.choice}
          items={[{ id: group, label: coreLocalise(group), children }]}
          selectedItem={group}
          selectedChildItem={tracker.getCurrent('type')}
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
