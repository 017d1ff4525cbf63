/*
 * Draws a panel with one check box row per item and, depending on the props, a row for all of them
 * on top. A press goes through `#toggle` or `#toggleAll` into `#change`, which has the records
 * altered in place, draws again and then reports to the owner. With `multipleSelection` the boxes
 * are independent; without it, ticking an item clears those with other ids.
 */
import { Component, Fragment, type ReactNode } from 'react';
import { ListItemMain } from '../lists/listItems.tsx';
import { Panel } from '../lists/panel.tsx';
import { SvgIcon } from '../svgIcon.tsx';
import { CheckBox } from './checkBox.tsx';

export interface CheckBoxItem {
  id: string;
  title: string;
  description?: string;
  /** Symbol of the sprite. */
  iconName?: string;
  checked?: boolean;
  disabled?: boolean;
}

export interface CheckBoxPanelProps {
  items: CheckBoxItem[];
  multipleSelection?: boolean;
  isPredefinedScenario?: boolean;
  isSelectAllHide?: boolean;
  allItemsLabel?: ReactNode;
  headerName?: ReactNode;
  defaultExpanded?: boolean;
  showIcon?: boolean;
  /** What stands below an item. */
  subnoteSection?: (id: string) => ReactNode;
  isCheckBoxLeftSide?: boolean;
  onChange?: (change: { allItems: CheckBoxItem[]; selectedIds: string[] }) => void;
}

/** Sets `checked` in the owner's own item records, which owners and plug-ins read back. */
export class CheckBoxPanel extends Component<CheckBoxPanelProps> {
  /**
   * The array stays the same object, so React learns of the change only through `forceUpdate`. The
   * ids are gathered after the records are set, and in the order of the items.
   */
  #change(setItems: (items: CheckBoxItem[]) => void): void {
    const { items, onChange } = this.props;
    setItems(items);
    this.forceUpdate();
    onChange?.({ allItems: items, selectedIds: items.filter(({ checked }) => checked).map(({ id }) => id) });
  }

  #toggle(id: string, checked: boolean): void {
    this.#change((items) => {
      if (this.props.multipleSelection) {
        for (const item of items) if (item.id === id) item.checked = checked;
        return;
      }
      // The pressed item flips by its own record and the others become false: with A ticked,
      // pressing B leaves B, and pressing B again leaves none.
      for (const item of items) item.checked = item.id === id && !item.checked;
    });
  }

  #toggleAll(checked: boolean): void {
    this.#change((items) => {
      for (const item of items) item.checked = checked;
    });
  }

  /**
   * A predefined scenario with single choice gets a plain title in place of the box.
   * `isSelectAllHide` counts only outside predefined scenarios.
   */
  #selectAll(): ReactNode {
    const { items, isPredefinedScenario, multipleSelection, isSelectAllHide, allItemsLabel } = this.props;
    if (isPredefinedScenario && !multipleSelection) return <ListItemMain title={allItemsLabel} />;
    if (!isPredefinedScenario && isSelectAllHide) return null;
    // `every` is true for an empty list, so the length check keeps the box unticked when there are
    // no items.
    return (
      <CheckBox
        id="allItems"
        label={allItemsLabel}
        checked={items.length > 0 && items.every(({ checked }) => checked)}
        isCheckBoxLeftSide={this.props.isCheckBoxLeftSide}
        onChange={({ checked }) => this.#toggleAll(checked)}
      />
    );
  }

  override render() {
    const { items, headerName, defaultExpanded, showIcon, subnoteSection, isCheckBoxLeftSide } = this.props;
    // For a repeated id the map keeps the last position. With the ids A, B, A it holds 2 for A, so
    // the first row gets the key "A 0" and the third plain "A": keys stay unique.
    const places = new Map(items.map(({ id }, position) => [id, position]));
    return (
      <Panel
        header={headerName}
        headingLevel={2}
        className="checkbox_panel"
        defaultExpanded={defaultExpanded}
      >
        {this.#selectAll()}
        {items.map(({ id, title, description, iconName, checked, disabled }, position) => (
          // By its id, so that the focus stays when others come and go. A plug-in may give several items the same one.
          <Fragment key={places.get(id) === position ? id : `${id} ${position}`}>
            <CheckBox
              id={id}
              label={
                <span className="checkbox_item">
                  {showIcon && iconName && <SvgIcon iconName={iconName} />}
                  <span>
                    <span className="heading">{title}</span>
                    {description && <span className="description">{description}</span>}
                  </span>
                </span>
              }
              checked={checked}
              disabled={disabled}
              isCheckBoxLeftSide={isCheckBoxLeftSide}
              onChange={(change) => this.#toggle(id, change.checked)}
            />
            {subnoteSection?.(id)}
          </Fragment>
        ))}
      </Panel>
    );
  }
}
