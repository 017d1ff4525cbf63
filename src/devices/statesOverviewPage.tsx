import { getVariableActuators } from '../data/domain/variableActuators.ts';
import type { Device } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { IconLink } from '../ui/iconLink.tsx';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { DeviceTiles } from './deviceTiles.tsx';

interface State {
  devices: Device[];
  /** The user may add states. */
  legit: boolean;
}

/** All states of the home, those of the app too. */
export class StatesOverviewPage extends StoreConnectedPage<object, State> {
  constructor(props: object) {
    super(props);
    this.connect(
      'user',
      ({ owner, friend }) => ({ legit: owner || friend }),
      (next, current) => next.legit !== current.legit,
    );
    this.connect('devices', ({ devices }) => ({
      devices: getVariableActuators(Object.values(devices), true),
    }));
  }

  override render() {
    const { devices, legit } = this.state;
    const add = legit && <IconLink icon="add" to="/addState" />;
    return (
      <div className="sticky-header">
        <PageHeader title={coreLocalise('StatesPageHeader')} action={add}>
          <MenuButton />
        </PageHeader>
        <MainContentFrame>
          <DeviceTiles devices={devices} locationHidden />
        </MainContentFrame>
      </div>
    );
  }
}
