/*
 * Maps component names to functions that each draw one example with fixed sample values.
 * Components that report a change without keeping it sit in `Kept`, which feeds the new value back
 * to them; dialogs and overlays sit in `Opened`, which draws them after a press of its button.
 * Texts go through `say` at the time of drawing, and nothing here reads the devices of the home.
 */
import { components } from '../parts/host.ts';
import { Kept, Opened, rooms, say } from './example.tsx';

/**
 * Taken from the host once, when this module loads, so `components` must be filled by then.
 */
const {
  BackComponent,
  BasicElements,
  ButtonSwitch,
  Carousel,
  CheckBox,
  CheckBoxPanel,
  CountryCode,
  DatePicker,
  DoubleTextBox,
  Header,
  InfiniteScroll,
  InputField,
  InputForm,
  IPAddress,
  KitModal,
  Link,
  ListGroup,
  ListGroupItem,
  ListPanel,
  LocalizedInputField,
  MacAddress,
  MapControl,
  Modal,
  MultiplePanelsPage,
  Panel,
  PanelSelector,
  PendingAnimation,
  PendingOverlay,
  RadioButtonList,
  RadioButtons,
  ScenarioSummary,
  SelectionPanel,
  SimpleSwitch,
  Slider,
  SliderSwitch,
  SvgButton,
  SvgIcon,
  SwitchSelectBox,
  TabControl,
  TimePicker,
} = components;

const lamp = 'GR_Icons_Device_lamp';
const home = { lat: 52.5321, lng: 13.3849 };
/**
 * A function, so that the texts are looked up at drawing and not at loading.
 */
const choices = () => [
  { value: 'on', label: say('On') },
  { value: 'off', label: say('Off') },
];
/** Overlays have no way out of their own. */
const closeSoon = (close: () => void) => void setTimeout(close, 2000);

/**
 * Shared by the examples of InputField and InputForm. The room's name is looked up for the first
 * render; from then on the field shows what was typed.
 */
const RoomField = () => (
  <Kept
    first={say('Kitchen')}
    draw={(value, keep) => (
      <InputField
        labelHtml={say('Room')}
        inputValue={value}
        ignoreLocalization
        onChange={(change) => keep(change.value)}
      />
    )}
  />
);

/** Those that need nothing but what they are given. */
export const generalBlocks = {
  Link: () => <Link to="/home">{say('Hall')}</Link>,
  ButtonSwitch: () => (
    <ButtonSwitch
      items={[
        { index: 0, value: say('On') },
        { index: 1, value: say('Off') },
      ]}
      changedValues={{ 0: 1 }}
    />
  ),
  // The entry in `dataObject` bears the same name as `propertyName`, and its value 40 lies within
  // the range of 0 to 100.
  Slider: () => (
    <Slider
      displayName={say('Brightness')}
      propertyName="dimLevel"
      range={{ min: [0], max: [100] }}
      unit="%"
      dataObjectSupplied
      dataObject={[{ name: 'dimLevel', value: 40 }]}
    />
  ),
  SvgIcon: () => <SvgIcon iconName={lamp} />,
  SvgButton: () => <SvgButton icon="edit" />,
  SimpleSwitch: () => <SimpleSwitch id="block" label={say('Lamp')} checked />,
  RadioButtons: () => (
    <RadioButtons
      title={say('Lamp')}
      propertyName="state"
      items={choices()}
      dataObject={[{ name: 'state', value: 'on' }]}
    />
  ),
  // The selection comes from outside, so each choice goes through `keep` and returns as
  // `selected`. The first value must be one of those in `choices`.
  RadioButtonList: () => (
    <Kept
      first="on"
      draw={(selected, keep) => (
        <RadioButtonList
          title={say('Lamp')}
          propertyName="lamp"
          selected={selected}
          items={choices()}
          onChange={({ value }) => keep(value)}
        />
      )}
    />
  ),
  // `show` can stay true: both ways out call `close`, after which `Opened` no longer draws the
  // dialog at all.
  Modal: () => (
    <Opened
      draw={(close) => (
        <Modal
          show
          modalType="oneButton"
          modalTitle={say('Lamp')}
          messageBody={say('Inside')}
          oneButtonType="button_square positive"
          actionMessage={say('CloseIt')}
          triggerActions={close}
          closeModal={close}
        />
      )}
    />
  ),
  InputField: () => <RoomField />,
  DatePicker: () => <DatePicker />,
  IPAddress: () => (
    <Kept
      first="192.168.1.24"
      draw={(address, keep) => (
        <IPAddress labelHtml={say('Address')} ipString={address} onChange={({ value }) => keep(value)} />
      )}
    />
  ),
  MacAddress: () => <MacAddress labelHtml={say('Address')} macString="64:DA:A0:00:1f:2b" />,
  SliderSwitch: () => (
    <SliderSwitch
      label={say('Lamp')}
      propertyName="onState"
      dataObject={[{ name: 'onState', value: true }]}
    />
  ),
  Header: () => <Header localisedTitle={say('Lamp')} onClick={() => {}} />,
  CheckBox: () => <CheckBox id="block" label={say('Lamp')} checked />,
  ScenarioSummary: () => (
    <ScenarioSummary titleTag="ScenariosTag">
      <BasicElements.ListItemMain title={say('Inside')} />
    </ScenarioSummary>
  ),
  SwitchSelectBox: () => (
    <Kept
      first={true}
      draw={(checked, keep) => (
        <SwitchSelectBox
          value="block"
          label={say('Lamp')}
          checked={checked}
          onChange={({ status }) => keep(status)}
        />
      )}
    />
  ),
  PendingAnimation: () => <PendingAnimation show text={say('Looking')} />,
  PendingOverlay: () => (
    <Opened
      draw={(close) => {
        // `draw` runs only while the overlay is open, so the 2000 ms count from the opening and
        // not from the first drawing of the page.
        closeSoon(close);
        // The text has already been through `say`, hence `dontUseLocalisation`.
        return <PendingOverlay showOverlay pendingText={say('Looking')} dontUseLocalisation />;
      }}
    />
  ),
  // The panel wants `title` where the rooms have `label`, so the two rooms of the ground floor are
  // reshaped and their icons dropped.
  CheckBoxPanel: () => (
    <CheckBoxPanel
      headerName={say('Room')}
      multipleSelection
      isSelectAllHide
      defaultExpanded
      items={rooms()[0]!.children.map(({ id, label }) => ({ id, title: label }))}
    />
  ),
  ListGroup: () => (
    <ListGroup>
      <ListGroupItem>{say('Kitchen')}</ListGroupItem>
      <ListGroupItem>{say('Hall')}</ListGroupItem>
    </ListGroup>
  ),
  ListGroupItem: () => (
    <ListGroup>
      <ListGroupItem active>{say('Hall')}</ListGroupItem>
    </ListGroup>
  ),
  Panel: () => <Panel header={say('GroundFloor')}>{say('Inside')}</Panel>,
  KitModal: () => (
    <Opened
      draw={(close) => (
        <KitModal show onHide={close}>
          <KitModal.Header closeButton>
            <KitModal.Title>{say('Lamp')}</KitModal.Title>
          </KitModal.Header>
          <KitModal.Body>{say('Inside')}</KitModal.Body>
        </KitModal>
      )}
    />
  ),
  TimePicker: () => <TimePicker dateTime="06:30" />,
  BackComponent: () => <BackComponent title={say('Lamp')} redirectLink="/home" />,
  // The reported code may be missing, while the kept state is a string; an empty one takes its
  // place.
  CountryCode: () => (
    <Kept
      first="49"
      draw={(code, keep) => <CountryCode code={code} onChange={(change) => keep(change.code ?? '')} />}
    />
  ),
  ListPanel: () => <ListPanel headerName={say('Room')} items={[say('Kitchen'), say('Hall')]} />,
  DoubleTextBox: () => <DoubleTextBox values={[5, 21.5]} range={{ min: -20, max: 40 }} displayUnit="°C" />,
  // This one reports the DOM event and not an object with `value`. The number is kept as text, so
  // that a half-typed entry such as "21." isn't changed under the user's hands.
  LocalizedInputField: () => (
    <Kept
      first="21.5"
      draw={(value, keep) => (
        <LocalizedInputField
          className="input"
          aria-label={say('Brightness')}
          value={value}
          onChange={({ target }) => keep(target.value)}
        />
      )}
    />
  ),
  MultiplePanelsPage: () => <MultiplePanelsPage items={rooms()} />,
  // Starts with 2 rows; one `loadMore` makes them 4, `rows < 4` turns false and the loading ends.
  // Rows count from 0 and their titles from 1.
  InfiniteScroll: () => (
    <Kept
      first={2}
      draw={(rows, keep) => (
        <InfiniteScroll hasMore={rows < 4} initialLoad={false} loadMore={() => keep(rows + 2)}>
          {Array.from({ length: rows }, (_, row) => (
            <BasicElements.ListItemMain key={row} title={say('More').replace('{number}', String(row + 1))} />
          ))}
        </InfiniteScroll>
      )}
    />
  ),
  // The three selections must tell of the same room: `kitchen` is the first child of `ground`, and
  // its record is passed along.
  PanelSelector: () => (
    <PanelSelector
      componentName="BlockRoom"
      items={rooms()}
      selectedItem="ground"
      selectedChildItem="kitchen"
      selectedChildData={rooms()[0]!.children[0]}
      hideSectionHeader
    />
  ),
  // The room's name doubles as the key, so the names must differ.
  Carousel: () => (
    <Carousel label={say('Room')}>
      {[say('Kitchen'), say('Hall')].map((room) => (
        <BasicElements.ListItemMain key={room} title={room} />
      ))}
    </Carousel>
  ),
  // `next` serves as an index into `rooms()`, so the tabs must keep that order: 1 is the upper
  // floor, whose first child is the bathroom.
  TabControl: () => (
    <Kept
      first={0}
      draw={(shown, keep) => (
        <TabControl
          tabs={rooms().map(({ id, label }) => ({ id, title: label }))}
          onChange={({ next }) => keep(next)}
        >
          <BasicElements.ListItemMain title={rooms()[shown]!.children[0]!.label} />
        </TabControl>
      )}
    />
  ),
  InputForm: () => (
    <InputForm onSave={() => {}}>
      <RoomField />
    </InputForm>
  ),
  // `selected` is the id of a child of the given page, here the hall on the ground floor.
  SelectionPanel: () => <SelectionPanel label="BlockHall" page={rooms()[0]!} selected="hall" />,
  BasicElements: () => (
    <>
      <BasicElements.SectionHeaderSmall>{say('Room')}</BasicElements.SectionHeaderSmall>
      <BasicElements.ListItemLink link="/home" title={say('Kitchen')} description={say('GroundFloor')} />
      <BasicElements.InlinePendingAnimation />
    </>
  ),
  MapControl: () => (
    <MapControl center={home} zoom={14} markers={[{ position: home, key: 'home', defaultAnimation: 2 }]} />
  ),
};
