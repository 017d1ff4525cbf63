import { getVariableActuators } from '../data/domain/variableActuators.ts';
import type { Device } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { DeviceListItem } from '../tiles/deviceListItem.tsx';
import { IconLink } from '../ui/iconLink.tsx';
import { Link } from '../ui/link.tsx';
import { GrowingList } from '../ui/lists/growingList.tsx';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { NoticePage } from '../ui/pages/noticePage.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';

interface State {
  devices: Record<string, Device>;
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
    this.connect(
      'devices',
      ({ devices }) => ({ devices }),
      // The store also tells of every state of every device.
      (next, current) => next.devices !== current.devices,
    );
  }

  override render() {
    const { legit } = this.state;
    const devices = getVariableActuators(Object.values(this.state.devices), true);
    const add = legit && <IconLink icon="add" to="/addState" />;
    return (
      <div className="sticky-header">
        <PageHeader title={coreLocalise('StatesPageHeader')} action={add}>
          <MenuButton />
        </PageHeader>
        <MainContentFrame>
          {devices.length ? (
            <GrowingList
              items={devices}
              row={(device) => <DeviceListItem device={device} extendedViewTag="False" locationHidden />}
            />
          ) : (
            <NoticePage
              picture={<SvgIcon iconName="GR_Icons_Device_state" />}
              title={coreLocalise('NoStatesTag')}
            >
              {legit && (
                <Link to="/addState" className="button_square positive">
                  {coreLocalise('StatesCreateAState')}
                </Link>
              )}
            </NoticePage>
          )}
        </MainContentFrame>
      </div>
    );
  }
}
