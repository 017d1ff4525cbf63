import { createRef } from 'react';
import { flushSync } from 'react-dom';
import type { CategoryItem } from '../categories/homeCategoryData.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import type { HistoryLocation } from '../history/hashHistory.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { PluginBoundary } from '../plugins/pluginBoundary.tsx';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { takePlaceOf } from '../ui/pages/formerPlace.ts';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { CategoryMovement } from './categoryMovement.ts';
import { HomeCategoryPanel } from './homeCategoryPanel.tsx';
import { LongPressArea } from './longPressArea.tsx';
import { TemperatureAnimation } from './temperatureAnimation.tsx';
import { TipsCarousel } from './tipsCarousel.tsx';

interface HomeCategoryAccordionProps {
  /** Named by the route. */
  activeCategory?: string;
  /** The navigation that named it. */
  navigation: HistoryLocation;
}

interface AccordionState {
  categoryItems: CategoryItem[];
  categoryCount: number;
  statesLoaded: boolean;
  language: string;
  /** The category that the user has chosen. */
  activeKey?: string;
  /** Categories that are still seen to close. */
  closing: string[];
}

/** Open again when the user comes back to the home screen. */
let rememberedCategory: string | undefined;
onDeInitialize(() => (rememberedCategory = undefined));

/** The categories of the home, one of them open. */
export class HomeCategoryAccordion extends StoreConnectedPage<HomeCategoryAccordionProps, AccordionState> {
  readonly #list = createRef<HTMLDivElement>();
  #movement?: CategoryMovement;
  /** A pause is no reason to open the category of the route once more. */
  #followed?: object;

  constructor(props: HomeCategoryAccordionProps) {
    super(props);
    this.state = { ...this.state, activeKey: rememberedCategory, closing: [] };
    // A rule was just saved for the open category. Most begin one in its list of rules, far below the header.
    if (props.activeCategory && props.activeCategory === rememberedCategory)
      takePlaceOf(this.getFilteredBackUrl(['home']));
    this.connect('homepage', ({ categoryItems, categoryCount }) => ({ categoryItems, categoryCount }));
    this.connect('application', ({ statesLoaded, language }) => ({ statesLoaded, language }), ifChanged);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#followRoute();
  }

  override componentDidUpdate(): void {
    this.#followRoute();
  }

  override componentWillUnmount(): void {
    this.#movement?.end();
    // The page may only rest. It must not come back with their rows.
    if (this.state.closing.length) this.setState({ closing: [] });
    super.componentWillUnmount();
  }

  #followRoute(): void {
    const { activeCategory, navigation } = this.props;
    if (navigation === this.#followed) return;
    this.#followed = navigation;
    // A step back finds open what was left open, whatever the address names. But it may also lead to a rule just saved.
    const isBack = navigation.action === 'POP' && !NavigationHistoryCache.isLastPage('/positiveFeedback');
    if (activeCategory && activeCategory !== this.state.activeKey && !isBack) this.#select(activeCategory);
  }

  #select = (categoryId: string): void => {
    const { activeKey, closing } = this.state;
    const next = categoryId === activeKey ? undefined : categoryId;
    rememberedCategory = next;
    const movement = (this.#movement ??= new CategoryMovement(this.#list.current!));
    const isSeen = movement.begin();
    this.setState({ activeKey: next, closing: isSeen && activeKey ? [...closing, activeKey] : closing }, () =>
      movement.run(Boolean(next), () => flushSync(() => this.setState({ closing: [] }))),
    );
  };

  #arrange = (): void => this.goTo('/categoriesEditpage');

  override render() {
    const { categoryCount, statesLoaded, closing } = this.state;
    const visible = this.state.categoryItems.filter((item) => item.visible);
    // A single category is open without having been chosen.
    const activeKey = categoryCount === 1 ? visible[0]!.category.CategoryId : this.state.activeKey;
    return (
      <>
        <PluginBoundary standIn={<TemperatureAnimation />}>
          <TipsCarousel />
        </PluginBoundary>
        <LongPressArea except=".panel_body, .category_edit" onPress={this.#arrange}>
          <div className="home_categories" ref={this.#list}>
            {visible.map((categoryItem) => {
              const { CategoryId } = categoryItem.category;
              const isClosing = CategoryId !== activeKey && closing.includes(CategoryId);
              return (
                <PluginBoundary key={CategoryId}>
                  <HomeCategoryPanel
                    categoryItem={categoryItem}
                    activeKey={isClosing ? CategoryId : activeKey}
                    isClosing={isClosing}
                    statesLoaded={statesLoaded}
                    onSelect={this.#select}
                  />
                </PluginBoundary>
              );
            })}
          </div>
        </LongPressArea>
        <div className="home_foot">
          <Button look="plain" onClick={this.#arrange}>
            {coreLocalise('ArrangeCategoriesTag')}
          </Button>
        </div>
      </>
    );
  }
}
