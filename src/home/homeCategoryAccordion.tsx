import { createRef } from 'react';
import type { CategoryItem } from '../categories/homeCategoryData.ts';
import { onDeInitialize } from '../data/deInitialisation.ts';
import type { HistoryLocation } from '../history/hashHistory.ts';
import { PluginBoundary } from '../plugins/pluginBoundary.tsx';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { takePlaceOf } from '../ui/pages/formerPlace.ts';
import { scrollAreaOf, scrollSmoothly } from '../ui/pages/scrollArea.ts';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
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
}

/** Open again when the user comes back to the home screen. */
let rememberedCategory: string | undefined;
onDeInitialize(() => (rememberedCategory = undefined));

/** The categories of the home, one of them open. */
export class HomeCategoryAccordion extends StoreConnectedPage<HomeCategoryAccordionProps, AccordionState> {
  readonly #list = createRef<HTMLDivElement>();
  #endScrolling = (): void => {};
  /** A pause is no reason to open the category of the route once more. */
  #followed?: object;

  constructor(props: HomeCategoryAccordionProps) {
    super(props);
    this.state = { ...this.state, activeKey: rememberedCategory };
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

  override componentDidUpdate(_: HomeCategoryAccordionProps, before: AccordionState): void {
    this.#followRoute();
    // A short page doesn't scroll, but the buttons above must look again.
    if (before.activeKey !== this.state.activeKey) window.dispatchEvent(new Event('scroll'));
  }

  override componentWillUnmount(): void {
    this.#endScrolling();
    super.componentWillUnmount();
  }

  #followRoute(): void {
    const { activeCategory, navigation } = this.props;
    if (navigation === this.#followed) return;
    this.#followed = navigation;
    // An open one stays open: a rule was just saved for it, or the way back from one of its devices leads here.
    if (activeCategory && activeCategory !== this.state.activeKey) this.#select(activeCategory);
  }

  #select = (categoryId: string): void => {
    const area = scrollAreaOf(this.#list.current!);
    this.#endScrolling();
    if (categoryId === this.state.activeKey) {
      // So that the buttons above look again.
      area.scrollTop += 1;
      rememberedCategory = undefined;
      this.setState({ activeKey: undefined });
      return;
    }
    rememberedCategory = categoryId;
    const top = () => document.getElementById(categoryId)?.getBoundingClientRect().top ?? 0;
    const before = top();
    this.setState({ activeKey: categoryId }, () => {
      // While another one closes above it, it stays where the finger met it.
      area.scrollTop += top() - before;
      this.#scrollToOpen(area);
    });
  };

  #scrollToOpen(area: Element): void {
    // One that is hidden counts as the last.
    const panel = this.#list.current!.querySelector<HTMLElement>('.category_panel:is(.open, :last-child)');
    if (!panel) return;
    const top = panel.offsetTop - Number.parseFloat(getComputedStyle(panel).scrollMarginTop);
    this.#endScrolling = scrollSmoothly(area, top);
  }

  #arrange = (): void => this.goTo('/categoriesEditpage');

  override render() {
    const { categoryCount, statesLoaded } = this.state;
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
            {visible.map((categoryItem) => (
              <PluginBoundary key={categoryItem.category.CategoryId}>
                <HomeCategoryPanel
                  categoryItem={categoryItem}
                  activeKey={activeKey}
                  statesLoaded={statesLoaded}
                  onSelect={this.#select}
                />
              </PluginBoundary>
            ))}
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
