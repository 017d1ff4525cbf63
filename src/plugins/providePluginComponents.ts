/*
 * Registers the app's user interface components one by one, so that plug-ins can ask for them by
 * name instead of importing them. Importing the module already loads the component modules, but
 * nothing is registered until the exported function runs, so it has to be called before a plug-in
 * looks up a component. A component that is missing from the table stays out of reach for
 * plug-ins, even if the app itself uses it.
 */
import { BasicElements } from '../ui/basicElements.ts';
import { ButtonSwitch } from '../ui/buttonSwitch.tsx';
import { Carousel } from '../ui/carousel.tsx';
import { CheckBox } from '../ui/checkBox.tsx';
import { CheckBoxPanel } from '../ui/checkBoxPanel.tsx';
import { CountryCode } from '../ui/countryCode.tsx';
import { DatePicker } from '../ui/datePicker.tsx';
import { DoubleTextBox } from '../ui/doubleTextBox.tsx';
import { Header } from '../ui/header.tsx';
import { InfiniteScroll } from '../ui/infiniteScroll.tsx';
import { InputField } from '../ui/inputField.tsx';
import { InputForm } from '../ui/inputForm.tsx';
import { IPAddress } from '../ui/ipAddress.tsx';
import { KitModal } from '../ui/kitModal.tsx';
import { Link } from '../ui/link.tsx';
import { ListGroup, ListGroupItem } from '../ui/listGroup.tsx';
import { ListPanel } from '../ui/listPanel.tsx';
import { LocalizedInputField } from '../ui/localizedInputField.tsx';
import { MacAddress } from '../ui/macAddress.tsx';
import { Modal } from '../ui/modal.tsx';
import { MultiplePanelsPage } from '../ui/multiplePanelsPage.tsx';
import { Panel } from '../ui/panel.tsx';
import { PanelSelector } from '../ui/panelSelector.tsx';
import { PendingAnimation } from '../ui/pendingAnimation.tsx';
import { PendingOverlay } from '../ui/pendingOverlay.tsx';
import { RadioButtonList } from '../ui/radioButtonList.tsx';
import { RadioButtons } from '../ui/radioButtons.tsx';
import { ScenarioSummary } from '../ui/scenarioSummary.tsx';
import { SelectionPanel } from '../ui/selectionPanel.tsx';
import { SimpleSwitch } from '../ui/simpleSwitch.tsx';
import { Slider } from '../ui/slider.tsx';
import { SliderSwitch } from '../ui/sliderSwitch.tsx';
import { SvgButton } from '../ui/svgButton.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { SwitchSelectBox } from '../ui/switchSelectBox.tsx';
import { TabControl } from '../ui/tabControl.tsx';
import { TimePicker } from '../ui/timePicker.tsx';
import { provideComponent } from './pluginCoreApi.ts';

/** The names are part of the contract with plug-ins: they read the components by exactly these. */
const components = {
  Link,
  ButtonSwitch,
  Slider,
  SvgIcon,
  SvgButton,
  SimpleSwitch,
  RadioButtons,
  Modal,
  SliderSwitch,
  Header,
  ScenarioSummary,
  SwitchSelectBox,
  PendingAnimation,
  PendingOverlay,
  ListGroup,
  ListGroupItem,
  Panel,
  KitModal,
  Carousel,
  CheckBox,
  CheckBoxPanel,
  CountryCode,
  DatePicker,
  DoubleTextBox,
  InfiniteScroll,
  InputField,
  InputForm,
  IPAddress,
  ListPanel,
  LocalizedInputField,
  MacAddress,
  MultiplePanelsPage,
  PanelSelector,
  RadioButtonList,
  SelectionPanel,
  TabControl,
  TimePicker,
  BasicElements,
};

/**
 * The table uses shorthand properties, so the key of an entry is also the local identifier of its
 * import: Link is registered as "Link". If a component is renamed in its own module, keep the old
 * key here with an explicit "old: New" pair, or plug-ins that ask for the old name no longer find
 * it.
 */
export function providePluginComponents(): void {
  for (const [name, component] of Object.entries(components)) provideComponent(name, component);
}
