/*
 * Lets the user reorder the categories and switch each one on or off. The store's categories and
 * the user's arrangement are kept apart in the state and merged at every read, so the rows, the
 * check for unsaved changes and saving all work from the same list. Moves and toggles replace only
 * the arrangement; nothing reaches the store before saving, which then leaves the page.
 */
import { differenceBy } from 'es-toolkit';
import type { ReactNode } from 'react';
import { getCategoryName } from '../categories/categoryHelpers.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { SortedCategory } from '../records/categoryRecord.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { classes } from '../ui/classes.ts';
import { LeaveButton } from '../ui/dialogs/leaveButton.tsx';
import { SortableList } from '../ui/lists/sortableList.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { TemperatureAnimation } from './temperatureAnimation.tsx';
import './categoriesEditPage.css';

const { System } = staticConfig.generalStatic;

/**
 * Compares only ids and visibility, place by place, so a renamed category doesn't count as a
 * change. The lengths must be compared first: they guarantee that `other[index]` exists.
 */
const isSameOrder = (one: SortedCategory[], other: SortedCategory[]): boolean =>
  one.length === other.length &&
  one.every(({ id, visible }, index) => id === other[index]!.id && visible === other[index]!.visible);

/** What the user has arranged, with the categories that there are now. New ones come last. */
function arrange(present: SortedCategory[], arranged: SortedCategory[] = present): SortedCategory[] {
  // The order and `visible` come from the arrangement, all else from the present record.
  // Categories that are gone drop out: with A, B, D present and C, B, A arranged, this gives B, A,
  // and D is added below.
  const known = arranged.flatMap(({ id, visible }) => {
    const category = present.find((each) => each.id === id);
    return category ? [{ ...category, visible }] : [];
  });
  return [...known, ...differenceBy(present, known, ({ id }) => id)];
}

interface CategoriesEditPageState {
  categories: SortedCategory[];
  /** Nothing until the user changes something. */
  arranged?: SortedCategory[];
}

/** The order of the categories, and which of them the home screen shows. */
export class CategoriesEditPage extends StoreConnectedPage<object, CategoriesEditPageState> {
  constructor(props: object) {
    super(props);
    this.connect('homepage', ({ categories }) => ({ categories }));
  }

  get #categories(): SortedCategory[] {
    return arrange(this.state.categories, this.state.arranged);
  }

  #toggle(entry: SortedCategory): void {
    // Starts from the merged list, so the first toggle already records a complete arrangement. The
    // entry is copied, not changed in place, because the merged list may hold the store's own
    // objects, against which unsaved changes are judged.
    const arranged = this.#categories.map((each) =>
      each.id === entry.id ? { ...each, visible: !each.visible } : each,
    );
    // An empty home screen helps nobody.
    if (arranged.some(({ visible }) => visible)) this.setState({ arranged });
  }

  /**
   * An arrow field, as are `#save` and `#row`: they are handed over as plain functions and would
   * otherwise lose `this`.
   */
  #leave = (): void => this.goBackTo(this.getBackUrl());

  /**
   * Serves both the button in the header and `LeaveButton`. It leaves the page itself, and without
   * any change it hands over the categories as they are.
   */
  #save = (): void => {
    actions.sortCategories(this.#categories);
    this.#leave();
  };

  #row = (entry: SortedCategory): ReactNode => {
    const { category, visible } = entry;
    return (
      <>
        <SvgIcon key={category.Icon} iconName={category.Icon} />
        <h2 className="content_main heading">{getCategoryName(category)}</h2>
        <button
          type="button"
          role="switch"
          aria-checked={visible}
          className={classes(
            'button_icon category_visibility',
            !visible && 'off',
            'ontouchstart' in window && 'touch_enabled',
          )}
          onClick={() => this.#toggle(entry)}
        >
          <SvgIcon iconName={visible ? System.Show : System.Hide} />
          <span className="only_heard">
            {`${getCategoryName(category)}: ${coreLocalise(visible ? 'SvgAlt_HomeScreen_CatShow' : 'SvgAlt_HomeScreen_CatHide')}`}
          </span>
        </button>
      </>
    );
  };

  /**
   * Unsaved is judged by the result, not by whether `arranged` is set: a category switched off and
   * on again leaves nothing to save.
   */
  override render() {
    return (
      <div className="categories_edit">
        <PageHeader
          title={coreLocalise('ArrangeCategoriesTag')}
          action={
            <button type="button" className="button_icon save" onClick={this.#save}>
              <SvgIcon iconName={System.Check} altText="SvgAlt_HomeScreen_EditCatSave" />
            </button>
          }
        >
          <LeaveButton
            icon="back"
            isUnsaved={!isSameOrder(this.#categories, this.state.categories)}
            onSave={this.#save}
            onLeave={this.#leave}
          />
        </PageHeader>
        <TemperatureAnimation />
        <MainContentFrame>
          <SortableList
            items={this.#categories}
            keyOf={({ id }) => id}
            nameOf={({ category }) => getCategoryName(category)}
            handleIcon={System.Move}
            handleAlt="SvgAlt_HomeScreen_EditCatMove"
            onMove={(arranged) => this.setState({ arranged })}
          >
            {this.#row}
          </SortableList>
        </MainContentFrame>
      </div>
    );
  }
}
