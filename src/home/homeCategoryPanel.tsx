/*
 * Draws one category as a panel whose header is there in any case and whose body exists only while
 * the category is active. The parent decides which one that is; a press on the panel merely
 * reports its id through onSelect. The body puts devices, a button for a new one and the rules in
 * this order, and each part picks its own form from the counts in categoryItem. Those totals
 * include what is hidden, while the lists hold only what is shown, and the difference separates
 * "none yet" from "all hidden".
 */
import type { ReactNode } from 'react';
import { CategoryCameraCarousel } from '../cameras/categoryCameraCarousel.tsx';
import { getCategoryName } from '../categories/categoryHelpers.ts';
import type { CategoryItem } from '../categories/homeCategoryData.ts';
import type { TextTag } from '../config/laterTexts.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../data/domain/capabilityHelpers.ts';
import { mayConfigure } from '../data/domain/users.ts';
import type { CategoryOptions } from '../data/storage/homepage.ts';
import { actions } from '../data/stores/actionSets.ts';
import { PluginView } from '../plugins/pluginBoundary.tsx';
import { hasMissingDevice } from '../rules/readyMade/templateAvailability.ts';
import { findTemplatesByCategory } from '../rules/readyMade/templateLookups.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { ListItemInfo } from '../ui/lists/listItems.tsx';
import { Panel } from '../ui/lists/panel.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { Markup } from '../ui/markup.tsx';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { CategoryDeviceList } from './categoryDeviceList.tsx';
import { CategoryScenariosSection } from './categoryScenariosSection.tsx';
import { CategorySummaryLine } from './categorySummaryLine.tsx';
import { MoreButton } from './moreButton.tsx';

interface HomeCategoryPanelProps {
  categoryItem: CategoryItem;
  /** The open category. */
  activeKey?: string;
  /** This one has closed, and is drawn as before until it is out of sight. */
  isClosing: boolean;
  statesLoaded: boolean;
  /**
   * Called with this category's id whether the panel is open or closed. HomeCategoryAccordion
   * takes the id of the open one as a wish to close it.
   */
  onSelect: (categoryId: string) => void;
}

interface PanelState {
  /**
   * Keyed by CategoryId. A category may have no entry, so readers must cope with undefined.
   */
  options: Record<string, CategoryOptions>;
  legit: boolean;
}

/** One category of the home screen: what it says of itself and, once open, its devices and rules. */
export class HomeCategoryPanel extends StoreConnectedPage<HomeCategoryPanelProps, PanelState> {
  constructor(props: HomeCategoryPanelProps) {
    super(props);
    this.connect('homepage', ({ options }) => ({ options }));
    // The user is reduced to a single yes or no, which is all that the rules section needs.
    this.connect('user', (user) => ({ legit: mayConfigure(user) }), ifChanged);
  }

  /**
   * Handed to the panel in a closed state too, so the summary line goes on following its devices
   * there. It gets the total and not the length of the shown list.
   */
  #header(): ReactNode {
    const { categoryItem, statesLoaded } = this.props;
    const { category, status, totalDeviceCount } = categoryItem;
    const { CategoryId, Icon } = category;
    return (
      <>
        <span className="category_icon">
          <SvgIcon iconName={Icon} />
        </span>
        <div className="category_title" id={CategoryId}>
          <strong>{getCategoryName(category)}</strong>
          <CategorySummaryLine
            category={category}
            status={status}
            deviceCount={totalDeviceCount}
            statesLoaded={statesLoaded}
          />
        </div>
      </>
    );
  }

  /**
   * The class name category_edit matters beyond styling: HomeCategoryAccordion excepts it from the
   * long press that opens the arranging of categories.
   */
  #editButton(): ReactNode {
    const { CategoryId } = this.props.categoryItem.category;
    return (
      <div className="category_edit">
        <SvgButton
          icon="edit"
          alt="SvgAlt_HomeScreen_EditCat"
          onClick={() => {
            // Choices of an earlier visit, left without saving. They are gone before the page opens.
            actions.resetEditedCategory();
            this.goTo(`/editCategoryDevices/${CategoryId}`);
          }}
        />
      </div>
    );
  }

  #addButton(): ReactNode {
    const { category, totalDeviceCount } = this.props.categoryItem;
    // The states category is tested first, so its count doesn't affect the path. Elsewhere a total
    // of 4 leads straight to /addDevice, while 0 leads to the choice of a device category first.
    const [path, tag]: [string, TextTag] =
      category.CategoryId === 'StatesId'
        ? ['/addState', 'StatesCreateAState']
        : totalDeviceCount
          ? ['/addDevice', 'AddNewDeviceTag']
          : ['/selectDeviceCategory', 'AddFirstDeviceTag'];
    const open = () => this.goTo(path);
    const text = coreLocalise(tag);
    // There is no list yet that it could belong to.
    if (!totalDeviceCount) {
      return (
        <Button look="secondary" onClick={open}>
          {text}
        </Button>
      );
    }
    return (
      <MoreButton icon="add" onClick={open}>
        {text}
      </MoreButton>
    );
  }

  /**
   * Reached only with an empty list of shown devices, for one of two reasons: the category has
   * none, or all of them are hidden.
   */
  #noDevices(): ReactNode {
    const { category, totalDeviceCount } = this.props.categoryItem;
    const { localization, EmptyState = {}, DevicesTitle } = category;
    if (!totalDeviceCount) {
      return (
        <ListItemInfo>
          <Markup text={metadataLocalise(localization, EmptyState.Description)} />
        </ListItemInfo>
      );
    }
    // With a total of 5 and nothing shown, all 5 are hidden. The category's own text is preferred,
    // and the shared one stands in when it is missing or empty.
    const own = EmptyState.AllDevicesHiddenDescription;
    return (
      <>
        <SectionHeaderSmall>{metadataLocalise(localization, DevicesTitle)}</SectionHeaderSmall>
        <ListItemInfo>
          {own ? metadataLocalise(localization, own) : coreLocalise('DevicesHiddenDescriptionTag')}
        </ListItemInfo>
      </>
    );
  }

  #cameras(): ReactNode {
    const { categoryItem, activeKey } = this.props;
    const { category, devices } = categoryItem;
    // Being a camera category is not enough: a device also needs the CameraActuator capability to
    // get into the carousel. With none left, the heading goes as well.
    const cameras = category.IsCameraModule
      ? devices.filter(({ id }) => getCapabilityByDeviceIdAndCapabilityType(id, 'CameraActuator'))
      : [];
    if (!cameras.length) return null;
    return (
      <>
        <SectionHeaderSmall>
          {metadataLocalise(category.localization, category.DevicesTitle2)}
        </SectionHeaderSmall>
        <CategoryCameraCarousel
          category={category}
          cameraDeviceList={cameras}
          isActive={activeKey === category.CategoryId}
        />
      </>
    );
  }

  #devices(): ReactNode {
    const { categoryItem, activeKey } = this.props;
    const { category, devices } = categoryItem;
    const options = this.state.options[category.CategoryId];
    const ordinary = devices.length ? (
      <>
        {this.#cameras()}
        <CategoryDeviceList category={category} options={options} devices={devices} activeKey={activeKey} />
      </>
    ) : (
      this.#noDevices()
    );
    const { CustomDisplay } = category;
    if (!CustomDisplay) return ordinary;
    return (
      <PluginView standIn={ordinary}>
        <CustomDisplay activeKey={activeKey} category={category} options={options} devices={devices} />
      </PluginView>
    );
  }

  #scenarios(): ReactNode {
    const { category, scenarios, totalDeviceCount, totalScenarioCount } = this.props.categoryItem;
    // Both totals must be 0 for the section to go. A category with no devices but 2 rules, even
    // hidden ones, keeps it.
    if (!totalDeviceCount && !totalScenarioCount) return null;
    // Templates that lack a device are dropped here, because the section takes any entry as a
    // reason to offer templates instead of a rule written from scratch.
    const templates = findTemplatesByCategory(category.CategoryId).filter((one) => !hasMissingDevice(one));
    return (
      <CategoryScenariosSection
        category={category}
        scenarios={scenarios}
        totalScenarioCount={totalScenarioCount}
        legit={this.state.legit}
        predefinedScenarios={templates}
      />
    );
  }

  override render() {
    const { categoryItem, activeKey, isClosing, onSelect } = this.props;
    const { CategoryId } = categoryItem.category;
    // A closing panel still counts as active, because the parent passes it its own id as
    // activeKey. When B is opened in place of A, A gets activeKey A with isClosing true: its body
    // stays, but it is no longer expanded and loses the edit button. Once the movement is over, A
    // gets activeKey B and its body is gone.
    const active = activeKey === CategoryId;
    return (
      <Panel
        className="category_panel"
        expanded={active && !isClosing}
        onToggle={() => onSelect(CategoryId)}
        isClosing={isClosing}
        header={this.#header()}
        headingLevel={2}
        action={active && !isClosing && this.#editButton()}
      >
        {/* A closed panel draws nothing: its devices would follow each state for nobody. */}
        {active && (
          <>
            {this.#devices()}
            {this.#addButton()}
            {this.#scenarios()}
          </>
        )}
      </Panel>
    );
  }
}
