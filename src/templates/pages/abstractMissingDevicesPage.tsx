/*
 * Looks up the device groups for the scenario type in the address and draws each group as a text
 * followed by links to device introductions. A type without an entry draws nothing and sends the
 * user to the list of scenarios. The way back prefers the place in the category that the address
 * names.
 */
import { useEffect, type ReactNode } from 'react';
import { getDevicePluginTempByDeviceUid } from '../../data/domain/deviceHelpers.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { BackComponent } from '../../ruleEditor/backComponent.tsx';
import { findTemplate } from '../../rules/readyMade/templateLookups.ts';
import { coreLocalise, metadataLocalise } from '../../text/localisationHelpers.ts';
import { ListItemInfo, ListItemLink } from '../../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { Markup } from '../../ui/markup.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { getRequiredDevices } from './requiredDevices.ts';

const Text = ({ text }: { text: string }) => (
  <ListItemInfo>
    <Markup text={text} />
  </ListItemInfo>
);

/** Leads to the introduction of the device. Nothing for one that no plug-in here knows. */
function DeviceRow({ uid }: { uid: string }): ReactNode {
  // The empty object lets a failed lookup be destructured, so both names are undefined and the row
  // is left out. The text of its group still shows.
  const { plugin, supportedDevice } = getDevicePluginTempByDeviceUid(uid) ?? {};
  if (!plugin || !supportedDevice) return null;
  const name = metadataLocalise(plugin.localization, supportedDevice.Description);
  return <ListItemLink link={`/deviceIntro/${plugin.id}/${uid}`} title={<Markup as="span" text={name} />} />;
}

interface AbstractMissingDevicesPageProps {
  params: { scenarioType: string; categoryId: string; position: string };
}

/** In place of a wizard that the home lacks devices for: says which, and leads to them. */
export function AbstractMissingDevicesPage({ params }: AbstractMissingDevicesPageProps) {
  const { scenarioType, categoryId, position } = params;
  const groups = getRequiredDevices()[scenarioType];
  // Navigation waits for the effect because drawing must stay free of side effects. The hook
  // stands before the early return, as React needs the same hooks in each draw. The table is built
  // anew each time, so with groups the effect runs again and does nothing; a missing entry stays
  // `undefined` and doesn't navigate again on a redraw.
  useEffect(() => {
    if (!groups) NavigationHistoryCache.goInto('/scenarios');
  }, [groups]);
  if (!groups) return null;

  // Category `x` and position `2` give `browsingByCategory/x/2`, listed ahead of the general
  // prefix.
  const carousel = `browsingByCategory/${categoryId}/${position}`;
  // The text tags serve as keys of the sections, so they must differ within one template, as must
  // the uids within one group.
  return (
    <>
      <BackComponent
        title={metadataLocalise(findTemplate(scenarioType)?.localization, scenarioType)}
        redirectLink={NavigationHistoryCache.getFilteredBackUrl([carousel, 'browsingByCategory'])}
      />
      <MainContentFrame>
        <Text text={coreLocalise('AbstractScenariosMissingDevicesHeader')} />
        <SectionHeaderSmall>
          {coreLocalise('AbstractScenarioMissingDevicesScenarioDescriptionTitle')}
        </SectionHeaderSmall>
        <Text text={coreLocalise(`AbstractScenarioMissingDevicesScenarioDescription${scenarioType}`)} />
        <SectionHeaderSmall>
          {coreLocalise('AbstractScenarioMissingDevicesRequiredDevices')}
        </SectionHeaderSmall>
        {groups.map(({ text, deviceUids }) => (
          <section key={text}>
            <Text text={coreLocalise(text)} />
            {deviceUids.map((uid) => (
              <DeviceRow key={uid} uid={uid} />
            ))}
          </section>
        ))}
      </MainContentFrame>
    </>
  );
}
