/*
 * Lets the user pick the use of the new device, as a category and a type within it, from what
 * inferTypeAndTypeCategory gives. On mounting the page turns these into selectable entries, or
 * moves straight on if there are none. The choice goes to the detection store, and then the next
 * page of the stage or, failing that, the naming page follows.
 */
import { deviceDetectionActions } from '../data/stores/actionSets.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import type { SelectionParent } from '../ui/choices/selectionComponentStore.ts';
import { ListItemInfo } from '../ui/lists/listItems.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MultiplePanelsPage } from '../ui/pages/multiplePanelsPage.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { nextInStage, type StageParams } from './inclusionPaths.ts';
import { inferTypeAndTypeCategory } from './selectedDevice.ts';

/** What the device can be used as; nothing when there is no choice. */
function findUses(): SelectionParent[] {
  const categories = inferTypeAndTypeCategory();
  if (!categories || categories === true) return [];
  // A category without types would offer nothing to tap, so it is dropped; if that empties the
  // list, the page is skipped.
  return categories
    .filter(({ types }) => types.length > 0)
    .map(({ value, label = '', types }) => ({
      id: value,
      label,
      children: types.map((type) => ({ id: type.value, label: type.label ?? '', icon: type.icon })),
    }));
}

interface State {
  uses: SelectionParent[];
}

/** What the new device is used as. */
export class DeviceAssignUsePage extends PromiseTrackingPage<{ params: StageParams }, State> {
  constructor(props: { params: StageParams }) {
    super(props);
    this.state = { uses: [] };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const uses = findUses();
    if (uses.length) this.setState({ uses });
    else this.goInto(this.#next);
  }

  get #next(): string {
    return nextInStage(this.props.params) ?? '/addDeviceName';
  }

  #choose = (category: string, type: string) => {
    // The action takes the type first, the other way round than this handler.
    deviceDetectionActions.typeAndTypeCategorySelected(type, category);
    this.goTo(this.#next);
  };

  override render() {
    const { uses } = this.state;
    // Nothing is drawn before mounting has filled the list, nor while the page passes on.
    if (!uses.length) return null;
    return (
      <>
        <Header localisedTitle={coreLocalise('assignUse')} />
        <MainContentFrame>
          <ListItemInfo>{coreLocalise('assignUseDesc')}</ListItemInfo>
          <MultiplePanelsPage
            items={uses}
            selectedItem={uses.length === 1 ? uses[0]!.id : undefined}
            onItemSelected={this.#choose}
          />
        </MainContentFrame>
      </>
    );
  }
}
