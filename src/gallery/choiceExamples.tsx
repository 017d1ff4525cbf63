/*
 * Shows the controls for choosing, sorting and paging with invented rooms and devices. Controls
 * whose state lives outside them get a small wrapper component that holds it with `useState`, so
 * they respond in the gallery as they would on a page; the others are drawn directly with fixed
 * props. The sample lists come from functions, so each caller gets its own objects. Long texts,
 * missing fields and disabled items are among the data to show how the layout copes.
 */
import { useState } from 'react';
import { generalStatic } from '../config/generalStatic.ts';
import { CheckBox } from '../ui/choices/checkBox.tsx';
import { type CheckBoxItem, CheckBoxPanel, type CheckBoxPanelProps } from '../ui/choices/checkBoxPanel.tsx';
import { ChildPanelSelector } from '../ui/choices/childPanelSelector.tsx';
import { ChildSelectionPanelPage } from '../ui/choices/childSelectionPanelPage.tsx';
import { RadioButtonList } from '../ui/choices/radioButtonList.tsx';
import { SelectionComponentStore, type SelectionParent } from '../ui/choices/selectionComponentStore.ts';
import { Carousel } from '../ui/lists/carousel.tsx';
import { InfiniteScroll } from '../ui/lists/infiniteScroll.tsx';
import { ListItemMain, ListItemPendingAnimation } from '../ui/lists/listItems.tsx';
import { ListPanel } from '../ui/lists/listPanel.tsx';
import { SortableList } from '../ui/lists/sortableList.tsx';
import { MultiplePanelsPage } from '../ui/pages/multiplePanelsPage.tsx';
import { TabControl } from '../ui/pages/tabControl.tsx';
import { type Examples, longText } from './example.tsx';

/**
 * The ids matter beyond this list: the examples below preselect '1st' with 'hall' or 'kitchen', so
 * a renamed id must change there too. The last group has a placeholder instead of children, for
 * the case of a floor without rooms.
 */
const roomGroups = (): SelectionParent[] => [
  {
    id: '1st',
    label: 'Ground floor',
    children: [
      { id: 'kitchen', label: 'Kitchen', icon: 'GR_Icons_Device_heating' },
      { id: 'hall', label: 'Hall', icon: 'GR_Icons_Device_door', manufacturer: 'Next to the stairs' },
      { id: 'long', label: longText, icon: 'GR_Icons_Device_lamp' },
    ],
  },
  { id: '2nd', label: 'Upper floor', children: [{ id: 'bath', label: 'Bathroom' }] },
  { id: '3rd', label: 'Attic', placeHolder: 'No rooms here yet' },
];

/**
 * Covers an item checked from the start, one that is not, one that is disabled and has no
 * description, and one whose texts are too long for a line.
 */
const devices = (): CheckBoxItem[] => [
  {
    id: 'lamp',
    title: 'Floor lamp',
    description: 'Living room',
    iconName: 'GR_Icons_Device_lamp',
    checked: true,
  },
  { id: 'plug', title: 'Plug at the window', description: 'Bedroom', iconName: 'GR_Icons_Device_plug' },
  { id: 'off', title: 'Cannot be chosen', iconName: 'GR_Icons_Device_lock', disabled: true },
  { id: 'long', title: longText, description: longText, iconName: 'GR_Icons_Device_camera' },
];

function Devices(props: Partial<CheckBoxPanelProps>) {
  // The function itself is passed, not its result, so React calls it at the first draw and hands
  // the same array to the panel at each later one.
  const [items] = useState(devices);
  return (
    <CheckBoxPanel
      items={items}
      headerName="Devices"
      allItemsLabel="All devices"
      defaultExpanded
      {...props}
    />
  );
}

function Sizes() {
  const [selected, setSelected] = useState('hour');
  return (
    <RadioButtonList
      title="Period"
      propertyName="period"
      selected={selected}
      onChange={({ value }) => setSelected(value)}
      items={[
        { value: 'hour', label: 'Last hour' },
        { value: 'day', label: 'Today', subline: 'Since midnight' },
        { value: 'long', label: longText, subline: longText },
      ]}
    />
  );
}

/**
 * Grows from 2 rows to 4 and then 6, where `hasMore` turns false and the loading ends. The next
 * count is worked out from the `rows` of the current draw, so two calls before a redraw add two
 * rows, not four.
 */
function Pages() {
  const [rows, setRows] = useState(2);
  return (
    <InfiniteScroll
      hasMore={rows < 6}
      initialLoad={false}
      loadMore={() => setRows(rows + 2)}
      loader={<ListItemPendingAnimation />}
    >
      {Array.from({ length: rows }, (_, row) => (
        <ListItemMain key={row}>Row {row + 1}</ListItemMain>
      ))}
    </InfiniteScroll>
  );
}

function Tabs() {
  const [next, setNext] = useState(0);
  // `change.next` is looked up in this full list, in which the hidden tab keeps its place:
  // 'Categories' has index 3 although it is the third tab in view.
  const tabs = ['All', 'Rooms', 'Hidden', 'Categories'].map((title) => ({
    id: title,
    title,
    hide: title === 'Hidden',
  }));
  return (
    <TabControl tabs={tabs} onChange={(change) => setNext(change.next)}>
      <ListItemMain>{tabs[next]?.title}</ListItemMain>
    </TabControl>
  );
}

function ChoicePage() {
  // Used for its timing, not for state: the initializer runs while this component is first drawn,
  // before the page below it is. An effect would fill the store too late for the page's first
  // draw. A redraw does not run it again, so it cannot put back a choice made since; a new mount
  // does.
  useState(() =>
    SelectionComponentStore.set('example', {
      items: roomGroups(),
      selectedItem: '1st',
      selectedChildItem: 'hall',
      backPageText: 'Change room',
      newItemHeaderText: 'Where does the device stand?',
    }),
  );
  // Must be the name under which the store was filled above.
  return <ChildSelectionPanelPage params={{ componentName: 'example' }} />;
}

/**
 * The items serve as their own key and name, so they must differ from one another. What `onMove`
 * passes becomes the new list as it is.
 */
function Order() {
  const [items, setItems] = useState(['Light', 'Climate', 'Doors', 'Energy']);
  return (
    <SortableList
      items={items}
      keyOf={(item) => item}
      nameOf={(item) => item}
      handleIcon={generalStatic.System.Move}
      handleAlt="SvgAlt_HomeScreen_EditCatMove"
      onMove={setItems}
    >
      {(item) => <h3 className="content_main">{item}</h3>}
    </SortableList>
  );
}

export const choiceExamples: Examples = {
  ChildPanelSelector: () => (
    <ChildPanelSelector
      componentName="DeviceLocation"
      sectionHeader="Room"
      items={roomGroups()}
      selectedItem="1st"
      selectedChildItem="kitchen"
    />
  ),
  'ChildPanelSelector, nothing chosen': () => (
    <ChildPanelSelector
      componentName="NoLocation"
      items={roomGroups()}
      newItemHeader="Choose a room"
      hideSectionHeader
    />
  ),
  ChildSelectionPanelPage: () => <ChoicePage />,
  'MultiplePanelsPage, open groups': () => (
    <MultiplePanelsPage items={roomGroups()} hideCollapsible hideChildItemIcon />
  ),
  // `Devices` passes these props on after its own, so an example can also replace the header or
  // close the panel.
  CheckBoxPanel: () => <Devices multipleSelection showIcon />,
  'CheckBoxPanel, boxes at the left': () => <Devices isCheckBoxLeftSide isSelectAllHide />,
  // No handler is given and no state kept: these boxes show fixed looks, with 'Disabled' combining
  // two of them.
  CheckBox: () => (
    <>
      <CheckBox id="on" label="Checked" checked />
      <CheckBox id="off" label="Not checked" />
      <CheckBox id="disabled" label="Disabled" checked disabled />
    </>
  ),
  RadioButtonList: () => <Sizes />,
  ListPanel: () => <ListPanel headerName="Cards" items={['Blue card', longText]} />,
  'ListPanel, empty': () => <ListPanel headerName="Cards" />,
  TabControl: () => <Tabs />,
  SortableList: () => <Order />,
  InfiniteScroll: () => <Pages />,
  Carousel: () => (
    <Carousel label="Tips">
      {['Rooms', 'Rules', 'Messages'].map((name) => (
        <ListItemMain key={name} title={name}>
          Swipe, or tap a dot
        </ListItemMain>
      ))}
    </Carousel>
  ),
};
