/*
 * Shows the elements that pages are built from: icons, headers, list rows, notices, buttons and
 * signs of progress. Nothing here keeps state of its own; each example is a function that returns
 * elements with fixed props, and handlers that a component wants are empty. The icons and service
 * states are listed from the static configuration, so an entry added there appears without a
 * change here. The four exported groups become separate sections of the gallery.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { PluginText } from '../plugins/pluginText.tsx';
import { Button } from '../ui/button.tsx';
import { IconLink } from '../ui/iconLink.tsx';
import { FactRow } from '../ui/lists/factRow.tsx';
import { IconTitleListItem } from '../ui/lists/iconTitleListItem.tsx';
import { LabelWithDescription } from '../ui/lists/labelWithDescription.tsx';
import { ListGroup, ListGroupItem } from '../ui/lists/listGroup.tsx';
import {
  ActionListItem,
  ListItemAnchor,
  ListItemClickable,
  ListItemImage,
  ListItemInfo,
  ListItemLink,
  ListItemLinkContent,
  ListItemMain,
  ListItemPendingAnimation,
  ListItemSeparator,
} from '../ui/lists/listItems.tsx';
import { Panel } from '../ui/lists/panel.tsx';
import {
  SectionHeaderLarge,
  SectionHeaderMain,
  SectionHeaderSmall,
  SectionHeaderWithContent,
} from '../ui/lists/sectionHeaders.tsx';
import { ServiceStatusIndicator } from '../ui/lists/serviceStatusIndicator.tsx';
import { Markup } from '../ui/markup.tsx';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { NoticePage } from '../ui/pages/noticePage.tsx';
import {
  FullbleedContainer,
  MainContentFrame,
  PageHeader,
  PageWithHeader,
  WizardHeader,
} from '../ui/pages/pageElements.tsx';
import { InlinePendingAnimation, SuccessTick } from '../ui/pages/progress.tsx';
import { SvgButton } from '../ui/svgButton.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { type Examples, longText } from './example.tsx';

/**
 * Read once when the module loads, so the configuration must be complete by then.
 */
const { System, SERVICE_STATUS } = staticConfig.generalStatic;

export const iconExamples: Examples = {
  // The role is the key because it is unique in `System`, whereas two roles may name the same
  // icon. It is also printed below, so that an icon can be traced back to its role.
  SvgIcon: () => (
    <div className="gallery_icons">
      {Object.entries(System).map(([role, iconName]) => (
        <figure key={role}>
          <SvgIcon iconName={iconName} altText={role} />
          <figcaption>{role}</figcaption>
        </figure>
      ))}
    </div>
  ),
  // Takes its names from `icons`, not from the roles in `System`. The disabled button stands
  // outside the mapped array, so it needs no key and cannot clash with an 'edit' button inside it.
  SvgButton: () => (
    <div className="gallery_row">
      {Object.keys(staticConfig.icons).map((icon) => (
        <SvgButton key={icon} icon={icon} />
      ))}
      <SvgButton icon="edit" disabled />
    </div>
  ),
};

export const headerExamples: Examples = {
  // The empty handler gives the header something to call; a click changes nothing in the gallery.
  Header: () => <Header localisedTitle="Living room" onClick={() => {}} />,
  'Header, inactive, long title': () => <Header localisedTitle={longText} onClick={() => {}} inactive />,
  // Fills both places of the header at once: `action` takes the link, and the children take the
  // menu button.
  PageHeader: () => (
    <PageHeader title="Devices" action={<IconLink icon="add" to="/addDevice" />}>
      <MenuButton />
    </PageHeader>
  ),
  PageWithHeader: () => (
    <PageWithHeader title="Messages" button="back">
      <MainContentFrame>
        <ListItemMain title="Content">in its frame</ListItemMain>
      </MainContentFrame>
    </PageWithHeader>
  ),
  // `progress` is a text that carries its own percent sign, unlike the plain number that
  // `progressValue` takes further below.
  WizardHeader: () => (
    <WizardHeader title="Add a device" progress="40%">
      <SvgButton icon="back" alt="Back" />
    </WizardHeader>
  ),
  // Three states of the button at the foot: ordinary with content above it, negative without
  // content, and disabled while something is pending. The surrounding `gallery_page` element
  // stands in for the page that such a container normally fills.
  FullbleedContainer: () => (
    <div className="gallery_page">
      <FullbleedContainer buttonText="Next">
        <ListItemInfo>The button stays in view while the content scrolls.</ListItemInfo>
      </FullbleedContainer>
      <FullbleedContainer buttonText="Reset" buttonLook="negative" />
      <FullbleedContainer buttonText="Saving" buttonDisabled pendingAnimation />
    </div>
  ),
  // The long text stands in for a message that needs several lines, and the button shows where
  // children go.
  NoticePage: () => (
    <div className="gallery_page">
      <NoticePage warning title="No way on" text={longText}>
        <Button>Back</Button>
      </NoticePage>
    </div>
  ),
  'Section headers': () => (
    <>
      <SectionHeaderLarge>Large: Good evening</SectionHeaderLarge>
      <SectionHeaderMain>Main: Ground floor</SectionHeaderMain>
      <SectionHeaderSmall>Small: Lamps and plugs</SectionHeaderSmall>
      <SectionHeaderWithContent title="With its content">
        <ListItemMain title="Floor lamp" />
      </SectionHeaderWithContent>
    </>
  ),
};

/**
 * The rows stand together in one example so that their heights, edges and spacing can be compared.
 * Long texts test rows with and without a description. The fact of two lines is written as a
 * string in braces because plain JSX text would show the `\n` as two characters instead of a line
 * break.
 */
export const listExamples: Examples = {
  'List items': () => (
    <>
      <ListItemMain title="Main">Standard row with text</ListItemMain>
      <ListItemLink link="/devices" title="Link" description="Opens another page" />
      <ListItemAnchor title="Anchor" description="Calls back" onClick={() => {}} />
      <ListItemAnchor title="Anchor with a sign" opens="browser" onClick={() => {}} />
      <ListItemLinkContent title="Link content" icon={System.Message} />
      <ListItemLink
        link="/services"
        title="With a state"
        side={<ServiceStatusIndicator status={SERVICE_STATUS.ACTIVE} />}
      />
      <IconTitleListItem iconName={System.Scenario} title="Icon and title" subtitle="With a subtitle" />
      <ListItemClickable className="disabled">Clickable, disabled look</ListItemClickable>
      <ListItemLink link="/devices" title={longText} description={longText} />
      <ListItemPendingAnimation />
      <FactRow name="Fact">1.9</FactRow>
      <FactRow name="Fact of two lines">{'First stick: plugged in\nSecond stick: not plugged in'}</FactRow>
      <FactRow name="Fact that has no room">{longText}</FactRow>
      <FactRow name="Awaited">
        <InlinePendingAnimation />
      </FactRow>
      <ListItemSeparator />
      <ActionListItem title="Action" description="Explains what it does" buttonText="Do it" />
      <ListItemInfo>Information that explains the rows above.</ListItemInfo>
      <ListItemImage src="images/landing-rooms.svg" />
    </>
  ),
  ErrorBanner: () => <ErrorBanner id="example_error" text="The lamp cannot be reached. Is it plugged in?" />,
  // The two differ in `defaultExpanded`; the open one also has a header too long for one line, so
  // the wrapping shows beside the content.
  Panel: () => (
    <>
      <Panel header="Closed at first">Content that was hidden</Panel>
      <Panel header={longText} defaultExpanded>
        <p>Content that shows from the start</p>
      </Panel>
    </>
  ),
  // The chosen item is fixed by `active`: clicking another does not move the mark, since the
  // handlers are empty and no state is kept.
  ListGroup: () => (
    <ListGroup>
      <ListGroupItem onClick={() => {}}>Hallway</ListGroupItem>
      <ListGroupItem onClick={() => {}} active>
        Kitchen, chosen
      </ListGroupItem>
      <ListGroupItem onClick={() => {}} disabled>
        Cellar, disabled
      </ListGroupItem>
    </ListGroup>
  ),
  // The second label leaves the description out, to show that the row closes up without it.
  LabelWithDescription: () => (
    <>
      <LabelWithDescription text="Ventilation" description="Runs while you are away." />
      <LabelWithDescription text="Room" />
    </>
  ),
  // The tags are part of one string, so React makes no elements of them; turning them into bold
  // text and a link is up to `Markup`. The link's target is in a data attribute of a span, not in
  // an anchor.
  Markup: () => (
    <Markup
      as="p"
      text={'Texts may be <b>bold</b> and hold <span data-link="https://help.example/">a link</span>.'}
    />
  ),
  // Has block elements, a paragraph and a list, where the text for `Markup` has just inline ones.
  PluginText: () => (
    <PluginText text="<p>A plug-in explains its device:</p><ul><li>Hold the button.</li><li>Wait for the light.</li></ul>" />
  ),
};

/**
 * One animation has no known end, the other is given a value of 65 that stays put, as no timer
 * moves it.
 */
export const progressExamples: Examples = {
  'Pending animations': () => (
    <div className="gallery_row">
      <InlinePendingAnimation />
      <InlinePendingAnimation progressValue={65} />
    </div>
  ),
  SuccessTick: () => <SuccessTick />,
  // Each status value is used three times, as key, as prop and as the caption, so the values must
  // be distinct.
  ServiceStatusIndicator: () => (
    <div className="gallery_row">
      {Object.values(SERVICE_STATUS).map((status) => (
        <span key={status}>
          <ServiceStatusIndicator status={status} /> {status}
        </span>
      ))}
    </div>
  ),
  // 'Primary' passes no `look` and so shows the default; 'Disabled' is that same default with the
  // button switched off.
  Buttons: () => (
    <div className="gallery_column">
      <Button>Primary</Button>
      <Button look="secondary">Secondary</Button>
      <Button look="danger">Danger</Button>
      <Button look="negative">Negative</Button>
      <Button look="plain">Plain</Button>
      <Button disabled>Disabled</Button>
    </div>
  ),
};
