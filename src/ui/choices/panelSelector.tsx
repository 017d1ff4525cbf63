import { Component } from 'react';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import { hasUnsavedForm } from '../dialogs/unsavedForm.ts';
import { Link } from '../link.tsx';
import { ListItemLinkContent } from '../lists/listItems.tsx';
import { SectionHeaderSmall } from '../lists/sectionHeaders.tsx';
import { getChoicePagePath } from './choicePage.ts';
import {
  currentItems,
  SelectionComponentStore,
  type SelectionChild,
  type SelectionItems,
  type SelectionParent,
} from './selectionComponentStore.ts';

export interface PanelSelectorProps {
  /** The key of the selection entry. */
  componentName: string;
  items: SelectionItems;
  selectedItem?: string;
  selectedChildItem?: string;
  /** A true answer: the owner has moved on itself. */
  onSelection?: (choice: { parentId?: string; childId: string; navigateNrOfPages?: number }) => unknown;
  onCancel?: () => unknown;
  backPageTitle?: string;
  newItemHeader?: string;
  /** Plug-ins set it; it has no effect. */
  itemPageTitle?: string;
  hideCollapsible?: boolean;
  isSortedList?: boolean;
  hideChildItemIcon?: boolean;
  editScrollTop?: boolean;
  hideChildArrow?: boolean;
  deletePanelComponent?: boolean;
  /** The chosen child; else `getChild` finds it. */
  selectedChildData?: SelectionChild;
  getChild?: (
    items: SelectionParent[],
    selectedItem?: string,
    selectedChildItem?: string,
  ) => SelectionChild | undefined;
  sectionHeader?: string;
  hideSectionHeader?: boolean;
}

/** Back to the form, unless its owner has moved on or does so later: then the answer is true. */
async function leave(askOwner: () => unknown, steps: number): Promise<void> {
  // Not the address: that follows later than an owner asks for a move.
  const { navigatingTo } = NavigationHistoryCache;
  let answer = askOwner();
  if (answer instanceof Promise) {
    // One that saves the choice at once answers late, with anything that was saved or a failure.
    answer = (await answer.catch((error) => log.warn('A choice was not taken', error))) === true;
  }
  if (!answer && NavigationHistoryCache.navigatingTo === navigatingTo) NavigationHistoryCache.go(steps);
}

/**
 * The row that shows a choice and opens the page to change it. It writes the selection entry before it is drawn: an
 * owner reads the entry in its own constructor.
 */
export class PanelSelector extends Component<PanelSelectorProps> {
  constructor(props: PanelSelectorProps) {
    super(props);
    this.#writeEntry(props);
  }

  override componentDidMount(): void {
    const { componentName } = this.props;
    // A page that gives way to this one at once clears the entry of the same name as it goes.
    if (!SelectionComponentStore.get(componentName)) this.#writeEntry(this.props);
    SelectionComponentStore.get(componentName)!.isChosen = false;
  }

  override componentDidUpdate(before: PanelSelectorProps): void {
    if (before === this.props) return;
    if (this.props.deletePanelComponent) SelectionComponentStore.deleteComponent(this.props.componentName);
    else this.#writeEntry(this.props);
  }

  #writeEntry(props: PanelSelectorProps): void {
    SelectionComponentStore.set(props.componentName, {
      items: props.items,
      selectedItem: props.selectedItem,
      selectedChildItem: props.selectedChildItem,
      selectedCallback: this.#onSelected,
      cancelledCallback: this.#onCancelled,
      backPageText: props.backPageTitle,
      newItemHeaderText: props.newItemHeader,
      hideCollapsible: props.hideCollapsible,
      isSortedList: props.isSortedList,
      hideChildItemIcon: props.hideChildItemIcon,
      editScrollTop: props.editScrollTop,
      hideChildArrow: props.hideChildArrow,
    });
  }

  #noteForm = () => {
    const entry = SelectionComponentStore.get(this.props.componentName);
    if (entry) entry.isFormUnsaved = hasUnsavedForm();
  };

  // Both run on the choice page, when this row is gone.
  #onSelected = (parentId: string | undefined, childId: string, navigateNrOfPages?: number) => {
    const { componentName, onSelection } = this.props;
    SelectionComponentStore.setSelectedItem(componentName, parentId, childId);
    const choice = { parentId, childId, navigateNrOfPages };
    void leave(() => typeof onSelection === 'function' && onSelection(choice), navigateNrOfPages || -1);
  };

  #onCancelled = () => {
    const { onCancel } = this.props;
    void leave(() => typeof onCancel === 'function' && onCancel(), -1);
  };

  override render() {
    const { componentName, items, selectedItem, selectedChildItem, ...props } = this.props;
    const child =
      props.selectedChildData ?? props.getChild?.(currentItems(items), selectedItem, selectedChildItem);
    return (
      <>
        {!props.hideSectionHeader && <SectionHeaderSmall>{props.sectionHeader}</SectionHeaderSmall>}
        <Link
          id={componentName}
          to={getChoicePagePath(selectedItem, selectedChildItem, componentName)}
          className="list_item_tap"
          onFollow={this.#noteForm}
          // The row itself says only what is chosen.
          aria-description={child && (props.sectionHeader || props.backPageTitle)}
        >
          <ListItemLinkContent
            icon={props.hideChildItemIcon ? undefined : child?.icon}
            title={child ? child.label : props.newItemHeader || props.backPageTitle}
          />
        </Link>
      </>
    );
  }
}
