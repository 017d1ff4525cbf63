/*
 * Lists the software of the central unit, the version of the app and its plugins, and starts the
 * unit's update from the same page. What it shows about unit and plugins comes from two stores;
 * the app version is a constant of the configuration. The update button needs both a reported
 * update and a unit that isn't virtual. A tap on it only sets a flag, which mounts the update flow
 * beside the content.
 */
import { useState } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcVirtual } from '../../data/domain/currentShc.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { replaceLinks } from '../../text/linkPlaceholders.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { byName } from '../../text/nameOrder.ts';
import { Button } from '../../ui/button.tsx';
import { ListItemInfo, ListItemMain } from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { SectionHeaderLarge } from '../../ui/lists/sectionHeaders.tsx';
import { Markup } from '../../ui/markup.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { ShcUpdateFlow } from './shcUpdateFlow.tsx';

/** Which software runs, on the central unit and in the app, and the way to newer one. */
export function SoftwareUpdatePage() {
  // As long as settings has no firmware, the version line is left out while the rest of the page
  // is shown.
  const { settings, updateAvailable } = useStore('shc', (state) => state);
  // The call of toSorted below returns a copy; sorting in place would reorder the array that the
  // store holds.
  const { plugins } = useStore('plugins', (state) => state);
  // The flow is mounted anew for each update, since an instance that has closed once stays closed.
  // Its onHide resets the flag and so removes it.
  const [isUpdating, setUpdating] = useState(false);
  return (
    <>
      <Header
        localisedTitle={coreLocalise('SettingsSoftwareUpdateTag')}
        onClick={() => NavigationHistoryCache.goBackTo('/settings')}
      />
      <MainContentFrame>
        <SectionHeaderLarge>{coreLocalise('ShcSoftwareHeaderTag')}</SectionHeaderLarge>
        <ListItemMain title={coreLocalise('ShcSoftwareBodyTag')}>
          {settings?.firmware && (
            <p>
              {settings.firmware} - {settings.software}
            </p>
          )}
          {updateAvailable && !isShcVirtual() && (
            <Button onClick={() => setUpdating(true)}>{coreLocalise('UpdateButtonTag')}</Button>
          )}
        </ListItemMain>
        <ListItemInfo>
          <Markup text={replaceLinks(coreLocalise('ShcUpdateHelpBodyText'))} />
        </ListItemInfo>

        <SectionHeaderLarge>{coreLocalise('AppVersionHeaderTag')}</SectionHeaderLarge>
        <ListItemMain title={coreLocalise('AppVersionBodyTag')}>
          <p>V: {staticConfig.constants.version}</p>
        </ListItemMain>

        <SectionHeaderLarge>{coreLocalise('AppPluginsHeaderTag')}</SectionHeaderLarge>
        <RowList>
          {plugins.toSorted(byName(({ id }) => id)).map(({ id, author, version }) => (
            <ListItemMain key={id} title={id}>
              <p>
                {author && `${author}, `}v{version}
              </p>
            </ListItemMain>
          ))}
        </RowList>
      </MainContentFrame>
      {isUpdating && <ShcUpdateFlow onHide={() => setUpdating(false)} />}
    </>
  );
}
