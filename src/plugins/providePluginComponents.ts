import { BasicElements } from '../ui/basicElements.ts';
import { ButtonSwitch } from '../ui/buttonSwitch.tsx';
import { Carousel } from '../ui/carousel.tsx';
import { Header } from '../ui/header.tsx';
import { KitModal } from '../ui/kitModal.tsx';
import { Link } from '../ui/link.tsx';
import { ListGroup, ListGroupItem } from '../ui/listGroup.tsx';
import { Modal } from '../ui/modal.tsx';
import { Panel } from '../ui/panel.tsx';
import { PendingAnimation } from '../ui/pendingAnimation.tsx';
import { PendingOverlay } from '../ui/pendingOverlay.tsx';
import { RadioButtons } from '../ui/radioButtons.tsx';
import { ScenarioSummary } from '../ui/scenarioSummary.tsx';
import { SimpleSwitch } from '../ui/simpleSwitch.tsx';
import { Slider } from '../ui/slider.tsx';
import { SliderSwitch } from '../ui/sliderSwitch.tsx';
import { SvgButton } from '../ui/svgButton.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { SwitchSelectBox } from '../ui/switchSelectBox.tsx';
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
  BasicElements,
};

export function providePluginComponents(): void {
  for (const [name, component] of Object.entries(components)) provideComponent(name, component);
}
