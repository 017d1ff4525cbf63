/*
 * Lists the states of the home, or shows a notice when there are none. The user store decides
 * whether the page offers a way to add a state, and the devices store supplies the entries. Both
 * are read through hooks, so the page follows changes while it is open.
 */
import { mayConfigure } from '../data/domain/users.ts';
import { getVariableActuators } from '../data/domain/variableActuators.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { DeviceListItem } from '../tiles/deviceListItem.tsx';
import { IconLink } from '../ui/iconLink.tsx';
import { Link } from '../ui/link.tsx';
import { GrowingList } from '../ui/lists/growingList.tsx';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { NoticePage } from '../ui/pages/noticePage.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { useStore } from '../ui/useHome.tsx';

/** All states of the home, those of the app too. */
export function StatesOverviewPage() {
  // One permission governs both ways to /addState, the icon in the header and the button in the
  // notice.
  const legit = useStore('user', mayConfigure);
  // The selector hands back the stored record itself; the array is made from it below, at each
  // render.
  const all = useStore('devices', (state) => state.devices);
  const devices = getVariableActuators(Object.values(all), true);
  // Without the permission this is a falsy value, so the header gets no link.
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
