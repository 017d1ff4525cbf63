/*
 * Draws a strip of tab buttons and a panel for the owner's content, and keeps the index of the
 * selected tab in its state. Taps and arrow keys both end in the same selection step, which sets
 * the state and then reports to the owner. A changed selectedTab sets the state without a report.
 * After mounting and after a change of selection, the strip scrolls to the active tab.
 */
import { Component, createRef, type KeyboardEvent, type ReactNode } from 'react';
import { classes } from '../classes.ts';
import { newElementId } from '../elementId.ts';
import { wantsLessMotion } from './scrollArea.ts';
import './tabControl.css';

export interface Tab {
  id: string;
  title: ReactNode;
  hide?: boolean;
}

export interface TabControlProps<T extends Tab = any> {
  tabs: T[];
  /** Index into all tabs, hidden ones included. */
  selectedTab?: number;
  /**
   * Called once the state holds the new index, and not for a selection that came through
   * selectedTab.
   */
  onChange?: (change: { tab: T; next: number }) => void;
  /** Of the selected tab; the owner chooses it. */
  children?: ReactNode;
}

const arrows: Record<string, 1 | -1> = { ArrowRight: 1, ArrowLeft: -1 };

/** A strip of tabs over what the owner shows for the selected one. */
export class TabControl extends Component<TabControlProps, { selected: number }> {
  /**
   * The panel's id, and with an index added that of a tab, so that the two can refer to each
   * other.
   */
  readonly #id = newElementId();
  readonly #strip = createRef<HTMLDivElement>();

  override state = { selected: this.props.selectedTab ?? 0 };

  override componentDidMount(): void {
    this.#showSelected();
  }

  override componentDidUpdate(_: TabControlProps, before: { selected: number }): void {
    // Other redraws leave the strip where the user has scrolled it.
    if (before.selected !== this.state.selected) this.#showSelected();
  }

  override UNSAFE_componentWillReceiveProps({ selectedTab = 0 }: TabControlProps): void {
    // Compared with the former prop and not with the state: an owner that redraws with the same
    // index doesn't undo the user's choice.
    if (selectedTab !== (this.props.selectedTab ?? 0)) this.setState({ selected: selectedTab });
  }

  /** Many tabs are wider than a phone. */
  #showSelected(): void {
    const strip = this.#strip.current!;
    const tab = strip.querySelector<HTMLElement>('.tab.active');
    // A hidden tab has no button, so nothing is active while it is selected.
    if (!tab) return;
    // Brings the tab to the middle: one at 400 that is 100 wide, in a strip of 300, gives 400 -
    // (300 - 100) / 2 = 300. The browser limits values beyond either end.
    strip.scrollTo({
      left: tab.offsetLeft - (strip.clientWidth - tab.offsetWidth) / 2,
      behavior: wantsLessMotion() ? 'instant' : 'smooth',
    });
  }

  #select(next: number): void {
    if (next === this.state.selected) return;
    this.setState({ selected: next }, () => this.props.onChange?.({ tab: this.props.tabs[next], next }));
  }

  /** The arrow keys go from tab to tab, as in every tab strip. */
  #onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const step = arrows[event.key];
    if (!step) return;
    const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')];
    // Past either end there is no neighbour, and the key does nothing.
    const neighbour = buttons[buttons.indexOf(event.target as HTMLElement) + step];
    neighbour?.focus();
    // A position among the buttons isn't an index into the tabs, as hidden ones are missing here.
    // The button's own click handler knows the right one.
    neighbour?.click();
  };

  override render() {
    const { tabs, children } = this.props;
    const { selected } = this.state;
    // Where the keyboard enters the strip.
    const entry = tabs[selected]?.hide ? tabs.findIndex(({ hide }) => !hide) : selected;
    return (
      <div className="tab_control">
        <div className="tab_strip" role="tablist" ref={this.#strip} onKeyDown={this.#onKeyDown}>
          {tabs.map(({ id, title, hide }, index) =>
            hide ? null : (
              <button
                key={id}
                type="button"
                role="tab"
                id={`${this.#id}_${index}`}
                className={classes('tab', index === selected && 'active')}
                aria-selected={index === selected}
                aria-controls={this.#id}
                tabIndex={index === entry ? 0 : -1}
                onClick={() => this.#select(index)}
              >
                {title}
              </button>
            ),
          )}
        </div>
        <div role="tabpanel" id={this.#id} aria-labelledby={`${this.#id}_${selected}`}>
          {children}
        </div>
      </div>
    );
  }
}
