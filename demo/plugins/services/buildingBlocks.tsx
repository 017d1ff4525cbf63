/*
 * Draws one titled section for each entry of a block table, then a last section with sliders made
 * by the property factory. The table merges two block maps, and its type asks for an entry under
 * each key of PluginComponents, so a key without a block is a type error. The exported function
 * makes the plug-in record, which ties the page to its route and offers a link to that same route
 * as the service's own page.
 */
import type { ReactNode } from 'react';
import type { PluginComponents } from '../../../src/pluginApi/providePluginComponents.ts';
import type { Exported, PluginRecord } from '../../../src/records/pluginRecord.ts';
import { exampleWords, say } from '../blocks/example.tsx';
import { generalBlocks } from '../blocks/generalBlocks.tsx';
import { homeBlocks } from '../blocks/homeBlocks.tsx';
import { components, helpers } from '../parts/host.ts';
import { wording } from '../parts/wording.ts';

const { BasicElements, Header, Slider } = components;

/** Nothing that the app hands out is left out. */
const blocks: Record<keyof PluginComponents, () => ReactNode> = { ...generalBlocks, ...homeBlocks };

function Sliders() {
  // `slider` is taken out because it gets the range as a fourth argument. The other makers share
  // one call shape, so the loop below can run them alike.
  const { slider, ...makers } = helpers.PropertyFactory;
  const range = { min: [0], max: [10] } as Parameters<typeof slider>[3];
  return [
    slider({ level: 4 }, 'level', 'slider', range),
    ...Object.entries(makers).map(([name, make]) => make({}, 'level', name)),
  ].map((properties) => <Slider key={properties.displayName} {...properties} />);
}

const Block = ({ name, children }: { name: string; children: ReactNode }) => (
  <section aria-label={name}>
    <BasicElements.SectionHeaderMain>{name}</BasicElements.SectionHeaderMain>
    {children}
  </section>
);

const BuildingBlocksPage = () => (
  <>
    <Header localisedTitle={say('Name')} />
    <BasicElements.MainContentFrame>
      {Object.entries(blocks).map(([name, Draw]) => (
        <Block key={name} name={name}>
          <Draw />
        </Block>
      ))}
      <Block name="PropertyFactory">
        <Sliders />
      </Block>
    </BasicElements.MainContentFrame>
  </>
);

/**
 * The link must equal the `url` under Routes in the record below: both are written out by hand.
 */
const LinkToPage = () => <BasicElements.ListItemLink link="/buildingBlocks" title={say('Look')} />;

/** For those who write plug-ins. */
export const buildingBlocksService = (): Exported<PluginRecord> => ({
  localization: wording(exampleWords, {
    Name: ['Building blocks', 'Bausteine'],
    Description: ['Shows what plug-ins build their pages from.', 'Zeigt, woraus Plug-ins ihre Seiten bauen.'],
    Look: ['Look at them', 'Ansehen'],
  }),
  AppName: 'Name',
  Description: 'Description',
  Routes: [{ url: '/buildingBlocks', component: BuildingBlocksPage, menu: true }],
  Info: { CustomUiJsPage: LinkToPage },
});
