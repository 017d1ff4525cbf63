import { onDeInitialize } from '../../data/stores/cleanUps.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { isChoicePage } from './choicePage.ts';

export interface SelectionChild {
  id: string;
  label: string;
  /** Symbol of the sprite. */
  icon?: string;
  /** Second line. */
  manufacturer?: string;
  /** Such a child opens a page in place of being chosen. */
  link?: { url: string; params: { locationTypeId: string; componentName: string } };
}

export interface SelectionParent {
  id: string;
  label: string;
  children?: SelectionChild[];
  /** Shown when there are no children. */
  placeHolder?: string;
}

/** `replace`: the page in view has done its work, so whoever moves on leaves no way back to it. */
type SelectedCallback = (
  parentId: string | undefined,
  childId: string,
  steps?: number,
  replace?: boolean,
) => void;

/** A function where others may rename or remove what is offered, while somebody chooses. */
export type SelectionItems = SelectionParent[] | (() => SelectionParent[]);

export const currentItems = (items: SelectionItems): SelectionParent[] =>
  typeof items === 'function' ? items() : items;

export interface SelectionEntry {
  items: SelectionItems;
  selectedItem?: string;
  selectedChildItem?: string;
  selectedCallback?: SelectedCallback;
  cancelledCallback?: () => void;
  backPageText?: string;
  newItemHeaderText?: string;
  hideCollapsible?: boolean;
  isSortedList?: boolean;
  hideChildItemIcon?: boolean;
  editScrollTop?: boolean;
  hideChildArrow?: boolean;
  scrollPosition?: number;
  /** The form was left for the choice with something unsaved. */
  isFormUnsaved?: boolean;
  /** The child was chosen on the choice page, and the form is not shown again yet. */
  isChosen?: boolean;
}

/** A form that is back with its first step may be left without having asked for what was chosen in a later one. */
function forgetWithForm(entry: SelectionEntry): void {
  let form: string | undefined;
  const stopListening = NavigationHistoryCache.registerListener(({ pathname }) => {
    if (isChoicePage(pathname)) return;
    form ??= pathname;
    if (pathname === form) return;
    entry.isChosen = false;
    stopListening();
  });
}

const entries = new Map<string, SelectionEntry>();

/** What a form page offers and what was chosen on the choice page: only one of the two stands at a time. */
export class SelectionComponentStore {
  /** What the choice page has noted stays in the entry: how far it was scrolled, and whether the form is unsaved. */
  static set(name: string, entry: SelectionEntry): void {
    entries.set(name, Object.assign(entries.get(name) ?? {}, entry));
  }

  static get(name: string): SelectionEntry | undefined {
    return entries.get(name);
  }

  static setSelectedItem(name: string, parentId: string | undefined, childId: string): void {
    const entry = entries.get(name);
    if (!entry) return;
    Object.assign(entry, { selectedItem: parentId, selectedChildItem: childId, isChosen: true });
    forgetWithForm(entry);
  }

  /** For the constructor of a form: the child that the user has just chosen. Who went back without a choice has none. */
  static getChosen(name: string): string | undefined {
    const entry = entries.get(name);
    return entry?.isChosen ? entry.selectedChildItem : undefined;
  }

  static getSelectedItem(
    name: string,
  ): Pick<SelectionEntry, 'selectedItem' | 'selectedChildItem'> | undefined {
    const entry = entries.get(name);
    return entry && { selectedItem: entry.selectedItem, selectedChildItem: entry.selectedChildItem };
  }

  static deleteComponent(name: string): void {
    entries.delete(name);
  }

  /** The next account must not find the former one's choices. */
  static clear(): void {
    entries.clear();
  }
}

onDeInitialize(() => SelectionComponentStore.clear());
