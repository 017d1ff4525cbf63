/*
 * Publishes the app's user interface parts to plug-ins. One table maps each public name to a
 * component, and a single call copies its entries into the shared registry, from which plug-ins
 * read them. A shorthand entry is public under the name of its import, so renaming the import
 * changes the contract; where the two have to differ, the name is written out, as with
 * DeviceSummary, which is DeviceListItem inside the app. The type of the whole set is taken from
 * the same table, so names and types can't drift apart.
 */
import { DeviceSettings } from '../devices/deviceSettings.tsx';
import { MapControl } from '../household/map/mapControl.tsx';
import { GraphReportsContent } from '../reports/graph/graphReportsContent.tsx';
import { GraphReportsFilter } from '../reports/graph/graphReportsFilter.tsx';
import { ListReportControl } from '../reports/list/listReportControl.tsx';
import { ListReportFilter } from '../reports/list/listReportFilter.tsx';
import { ReportTypeSelection } from '../reports/reportTypeSelection.tsx';
import { BackComponent } from '../ruleEditor/backComponent.tsx';
import { CapabilityScenarioSummary } from '../ruleEditor/lists/capabilityScenarioSummary.tsx';
import { DeviceScenarioSummary } from '../ruleEditor/lists/deviceScenarioSummary.tsx';
import { PredefinedScenarioInfo } from '../ruleEditor/lists/predefinedScenarioInfo.tsx';
import { ScenarioInfo } from '../ruleEditor/lists/scenarioInfo.tsx';
import { DeviceListItem } from '../tiles/deviceListItem.tsx';
import { BasicElements } from '../ui/basicElements.ts';
import { ButtonSwitch } from '../ui/choices/buttonSwitch.tsx';
import { CheckBox } from '../ui/choices/checkBox.tsx';
import { CheckBoxPanel } from '../ui/choices/checkBoxPanel.tsx';
import { PanelSelector } from '../ui/choices/panelSelector.tsx';
import { RadioButtonList } from '../ui/choices/radioButtonList.tsx';
import { RadioButtons } from '../ui/choices/radioButtons.tsx';
import { SelectionPanel } from '../ui/choices/selectionPanel.tsx';
import { SimpleSwitch } from '../ui/choices/simpleSwitch.tsx';
import { SwitchSelectBox } from '../ui/choices/switchSelectBox.tsx';
import { KitModal } from '../ui/dialogs/kitModal.tsx';
import { Modal } from '../ui/dialogs/modal.tsx';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { CountryCode } from '../ui/fields/countryCode.tsx';
import { DoubleTextBox } from '../ui/fields/doubleTextBox.tsx';
import { InputField } from '../ui/fields/inputField.tsx';
import { InputForm } from '../ui/fields/inputForm.tsx';
import { IPAddress } from '../ui/fields/ipAddress.tsx';
import { LocalizedInputField } from '../ui/fields/localizedInputField.tsx';
import { MacAddress } from '../ui/fields/macAddress.tsx';
import { Link } from '../ui/link.tsx';
import { Carousel } from '../ui/lists/carousel.tsx';
import { InfiniteScroll } from '../ui/lists/infiniteScroll.tsx';
import { ListGroup, ListGroupItem } from '../ui/lists/listGroup.tsx';
import { ListPanel } from '../ui/lists/listPanel.tsx';
import { Panel } from '../ui/lists/panel.tsx';
import { ScenarioSummary } from '../ui/lists/scenarioSummary.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MultiplePanelsPage } from '../ui/pages/multiplePanelsPage.tsx';
import { PendingAnimation } from '../ui/pages/pendingAnimation.tsx';
import { TabControl } from '../ui/pages/tabControl.tsx';
import { DatePicker } from '../ui/pickers/datePicker.tsx';
import { TimePicker } from '../ui/pickers/timePicker.tsx';
import { Slider } from '../ui/sliders/slider.tsx';
import { SliderSwitch } from '../ui/sliders/sliderSwitch.tsx';
import { SvgButton } from '../ui/svgButton.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { provideComponent } from './pluginRegistry.ts';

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
  MapControl,
  MultiplePanelsPage,
  PanelSelector,
  RadioButtonList,
  SelectionPanel,
  TabControl,
  TimePicker,
  BasicElements,
  DeviceSummary: DeviceListItem,
  DeviceSettings,
  DeviceScenarioSummary,
  ScenarioInfo,
  PredefinedScenarioInfo,
  CapabilityScenarioSummary,
  BackComponent,
  GraphReportsContent,
  GraphReportsFilter,
  ListReportControl,
  ListReportFilter,
  ReportTypeSelection,
};

/**
 * Derived from the table and not written by hand: an entry added or removed there changes this
 * type too, and code typed by it stops compiling when it uses a name that is gone. It has the
 * public names, so DeviceSummary is a key of it and DeviceListItem is not.
 */
export type PluginComponents = typeof components;

/**
 * Has to run before the first plug-in script: the registry starts out empty, and a name read too
 * early gives undefined. A second run overwrites each name with the same component.
 */
export function providePluginComponents(): void {
  // The key is the public name and not the component's own: one pair is "DeviceSummary" with
  // DeviceListItem. BasicElements is handed over as a single entry, like the others.
  for (const [name, component] of Object.entries(components)) provideComponent(name, component);
}
