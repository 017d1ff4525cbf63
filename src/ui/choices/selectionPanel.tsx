import { Component } from 'react';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { ChildPanelSelector } from './childPanelSelector.tsx';
import { getChoicePagePath } from './choicePage.ts';
import { SelectionComponentStore, type SelectionParent } from './selectionComponentStore.ts';

export interface SelectionPanelProps {
  /** The key of the selection entry. */
  label: string;
  /** The one group to choose from. */
  page: SelectionParent;
  selected?: string;
  title?: string;
  hideIcons?: boolean;
  onChange?: (change: { selected: string | undefined }) => void;
}

/** A choice from one group; reports it when the user is back from the choice page. */
export class SelectionPanel extends Component<SelectionPanelProps, { selected?: string }> {
  #stopListening?: () => void;
  /** Other than to its own choice page: it may also go without a navigation, as with the next step of a page. */
  #isLeft = true;
  /** Until it is reported. */
  #chosen = SelectionComponentStore.getChosen(this.props.label);
  override state = { selected: this.#chosen || this.props.selected };

  override componentDidMount(): void {
    this.#stopListening = NavigationHistoryCache.registerListener(({ pathname }) => {
      const { label, page } = this.props;
      this.#isLeft = pathname !== getChoicePagePath(page.id, this.state.selected, label);
    });
    const { selected, onChange } = this.props;
    const chosen = this.#chosen;
    this.#chosen = undefined;
    if (chosen && chosen !== selected && typeof onChange === 'function') onChange({ selected: chosen });
  }

  override UNSAFE_componentWillReceiveProps({ selected }: SelectionPanelProps): void {
    if (selected !== this.props.selected) this.setState({ selected });
  }

  override componentWillUnmount(): void {
    this.#stopListening?.();
    if (this.#isLeft) SelectionComponentStore.deleteComponent(this.props.label);
  }

  override render() {
    const { label, page, title, hideIcons } = this.props;
    return (
      <ChildPanelSelector
        componentName={label}
        items={[page]}
        selectedItem={page.id}
        selectedChildItem={this.state.selected}
        backPageTitle={title}
        newItemHeader=""
        hideChildItemIcon={hideIcons}
        hideSectionHeader
        hideCollapsible
        hideChildArrow
      />
    );
  }
}
