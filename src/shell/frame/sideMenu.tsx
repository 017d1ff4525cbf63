/*
 * Draws the navigation panel and settles what happens when one of its links is chosen. The entries
 * in the state are rebuilt from the user's rights and when the language changes, and the unread
 * count follows the messages. A click goes to `#choose`, which either leaves at once or puts a
 * question and its target into the state; the dialog's OK button then hands that target to
 * `#leave`. Both ways out of the question end in `#stay`, which clears it. The parent owns the
 * visibility: the panel only calls `hide`, also for clicks that bubble up from a link unstopped.
 */
import { createRef, type MouseEvent } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { getSmartCodesServicesLink } from '../../data/domain/servicesLink.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { deleteUnsavedChanges, hasUnsavedChanges } from '../../devices/deviceSettingsChanges.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { BackKey } from '../../ui/backKey.ts';
import { Button } from '../../ui/button.tsx';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { classes } from '../../ui/classes.ts';
import { TextDialog } from '../../ui/dialogs/textDialog.tsx';
import { hasUnsavedForm } from '../../ui/dialogs/unsavedForm.ts';
import { restartTrackers } from '../../ui/pages/changeTracker.ts';
import { ifChanged, StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { leavingQuestion } from './leavingQuestion.ts';
import './sideMenu.css';

/**
 * `target` goes without the "#", which the link adds. It is compared with the current path and is
 * the React key as well, so it has to be unique within its list.
 */
interface MenuEntry {
  tag: TextTag;
  target: string;
  icon: string;
}

/**
 * `icon('home')` gives "GR_Icons_System_home"; the entry for the states has another prefix and so
 * writes its name in full.
 */
const icon = (name: string) => `GR_Icons_System_${name}`;

/**
 * Outside the component's state, since no right of the user changes them.
 */
const cornerEntries: MenuEntry[] = [
  { tag: 'SettingsTag', target: '/settings', icon: icon('settings') },
  { tag: 'SupportTag', target: '/support', icon: icon('support') },
];

/**
 * Built afresh on each call, because the rights can change: an owner or a friend gets seven
 * entries, anybody else six.
 */
function menuEntries(): MenuEntry[] {
  const { owner, friend } = getStore('user').state;
  return [
    { tag: 'HomeTag', target: '/home', icon: icon('home') },
    { tag: 'DevicesTag', target: '/devices', icon: icon('devices') },
    { tag: 'ScenariosTag', target: '/scenarios', icon: icon('scenario') },
    ...(owner || friend
      ? [{ tag: 'ServicesTag' as const, target: getSmartCodesServicesLink(), icon: icon('addin') }]
      : []),
    { tag: 'ReportsTag', target: '/reports', icon: icon('report') },
    { tag: 'StatesTag', target: '/statesOverview', icon: 'GR_Icons_Device_state' },
    { tag: 'MessagesTag', target: '/messages', icon: icon('message') },
  ];
}

interface SideMenuProps {
  visible: boolean;
  align: 'left' | 'right';
  path: string;
  scenarioId?: string;
  hide: () => void;
}

interface SideMenuState {
  entries: MenuEntry[];
  unread: number;
  /** A question is open and this is where the user wants to go. */
  modalText?: TextTag;
  /**
   * Set and cleared together with `modalText`; the OK button relies on it while the question is
   * shown.
   */
  goTo?: string;
}

export class SideMenu extends StoreConnectedPage<SideMenuProps, SideMenuState> {
  readonly #panel = createRef<HTMLElement>();

  constructor(props: SideMenuProps) {
    super(props);
    // Kept in the closure to tell a change of language from any other change of the store. Entries
    // hold tags that are translated only while drawing, so a new language needs a new list
    // although its tags may be the same.
    let language: string | null = null;
    this.connect('application', (state) => {
      if (state.language === language) return undefined;
      language = state.language;
      return { entries: menuEntries() };
    });
    // The owner may give a guest more rights, or take some back.
    this.connect(
      'user',
      () => ({ entries: menuEntries() }),
      (next, current) => next.entries.length !== current.entries.length,
    );
    // Counted anew from the whole list: of three messages with one read, 2 remain.
    this.connect(
      'message',
      ({ messages }) => ({ unread: messages.filter(({ message }) => !message.read).length }),
      ifChanged,
    );
  }

  /** The keyboard focus follows the menu, so that a screen reader begins to read there. */
  override componentDidUpdate({ visible }: SideMenuProps): void {
    // Without this check, any redraw of an open menu would pull the focus from the link back to
    // the panel.
    if (visible === this.props.visible) return;
    // The panel is drawn whether visible or not, so the ref is set here. On closing, the focus
    // goes to the menu button only if it is still inside the panel; one that has moved on stays
    // where it is.
    const panel = this.#panel.current!;
    if (this.props.visible) panel.focus({ preventScroll: true });
    else if (panel.contains(document.activeElement)) document.getElementById('hamburger_menu')?.focus();
  }

  #choose = (event: MouseEvent, target: string) => {
    // The link's own jump would change the hash at once, past the question and past the clearing
    // up in `#leave`.
    event.preventDefault();
    const { path, scenarioId } = this.props;
    // The tap goes on to the panel, which closes the menu.
    if (target === path) return;
    // For a new target the panel's `hide` must not run from this click, as a question may still
    // have to be answered.
    event.stopPropagation();
    actions.resetScrollState();
    const modalText = leavingQuestion(path, scenarioId);
    if (modalText) this.setState({ modalText, goTo: target });
    else this.#leave(target);
  };

  /**
   * Runs straight from `#choose` or after the user's OK. Unsaved work is discarded and the
   * category saved before the navigation, so that the next page does not meet what was given up.
   */
  #leave(target: string): void {
    if (hasUnsavedChanges()) deleteUnsavedChanges();
    // Opened again, the form would show what was not saved.
    if (hasUnsavedForm()) {
      restartTrackers();
      SelectionComponentStore.clear();
    }
    // As on every way back from its page.
    actions.saveEditedCategory();
    NavigationHistoryCache.goTo(target);
    this.#stay();
  }

  /**
   * An arrow function, because the dialog and its Cancel button call it as a bare handler, without
   * `this`.
   */
  #stay = () => this.setState({ modalText: undefined, goTo: undefined });

  /**
   * Serves both lists: those of the menu get an id by position, those in the corner the class
   * "global".
   */
  #entry({ tag, target, icon: iconName }: MenuEntry, className?: string, id?: string) {
    // The badge stands only at the messages and only above 0; from 100 on it gets the class for
    // small figures as well.
    const { unread } = this.state;
    // An exact match, as in `#choose`: a path below "/devices" does not mark the entry for
    // "/devices".
    const active = target === this.props.path;
    return (
      <a
        key={target}
        id={id}
        href={`#${target}`}
        className={classes(className, active && 'active')}
        aria-current={active ? 'page' : undefined}
        onClick={(event) => this.#choose(event, target)}
      >
        <SvgIcon iconName={iconName} />
        <span>{coreLocalise(tag)}</span>
        {target === '/messages' && unread > 0 && (
          <span className={classes('message_count', unread >= 100 && 'small_message_count')}>{unread}</span>
        )}
      </a>
    );
  }

  /**
   * The dialog stands beside the panel, not in it: React passes events up the component tree, so a
   * click on one of its buttons would otherwise also call `hide`.
   */
  override render() {
    const { visible, align, hide } = this.props;
    const { entries, modalText, goTo } = this.state;
    return (
      <>
        {visible && <BackKey onPress={hide} />}
        <nav
          className={`${visible ? 'visible ' : ''}${align} nav_main`}
          aria-label={coreLocalise('SvgAlt_ButtonMenu')}
          ref={this.#panel}
          tabIndex={-1}
          onClick={hide}
          onKeyDown={({ key }) => key === 'Escape' && visible && hide()}
        >
          <a className="nav_logo" href="#/home" onClick={(event) => this.#choose(event, '/home')}>
            <img src={staticConfig.constants.homeIcon} alt={coreLocalise('HomeTag')} />
            <span>Brivola</span>
          </a>
          <div id="navigation_menu">
            {entries.map((entry, index) => this.#entry(entry, undefined, `list_item${index}`))}
          </div>
          {/* Escape and a tap on the page do it for all others. */}
          {visible && (
            <button type="button" className="only_heard" tabIndex={-1} onClick={hide}>
              {coreLocalise('SvgAlt_ButtonClose')}
            </button>
          )}
          <div className="nav_corner">{cornerEntries.map((entry) => this.#entry(entry, 'global'))}</div>
        </nav>
        <TextDialog
          show={Boolean(modalText)}
          onHide={this.#stay}
          warning
          title={modalText && coreLocalise(modalText)}
        >
          <Button look="danger" onClick={() => this.#leave(goTo!)}>
            {coreLocalise('OkTag')}
          </Button>
          <Button look="secondary" onClick={this.#stay}>
            {coreLocalise('CancelTag')}
          </Button>
        </TextDialog>
      </>
    );
  }
}
