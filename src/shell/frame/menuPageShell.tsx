import type { MouseEvent } from 'react';
import { getShc } from '../../data/domain/shcDeviceHelpers.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { classes } from '../../ui/classes.ts';
import { ifChanged, StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import type { ScreenProps } from '../routes/routeTable.ts';
import { PageArea } from './pageArea.tsx';
import { PageLayers } from './pageLayers.tsx';
import { pageName } from './pageName.ts';
import { ShcUpdateOverlay } from './shcUpdateOverlay.tsx';
import { SideMenu } from './sideMenu.tsx';

interface MenuShellState {
  showMenu: boolean;
  hasSideMenu: boolean;
}

/** Around the main screens. The side menu moves the page aside. */
export class MenuPageShell extends StoreConnectedPage<ScreenProps, MenuShellState> {
  constructor(props: ScreenProps) {
    super(props);
    this.connect('application', ({ showMenu }) => ({ showMenu }), ifChanged);
    // From the store and not from the cache, which doesn't announce when the unit comes into it.
    this.connect('shc', () => ({ hasSideMenu: Boolean(getShc()) }), ifChanged);
  }

  override componentDidUpdate(before: ScreenProps, { showMenu }: MenuShellState): void {
    if (before.location.pathname !== this.props.location.pathname) actions.hideMenu();
    if (showMenu !== this.state.showMenu) this.#markMenu(this.state.showMenu);
  }

  override componentWillUnmount(): void {
    this.#markMenu(false);
    super.componentWillUnmount();
    // The next page may stand in another shell.
    actions.hideMenu();
  }

  #markMenu(visible: boolean): void {
    document.getElementById('app-wrapper')?.classList.toggle('menu_active', visible);
    if (visible) document.querySelector<HTMLElement>('.button_icon.home.show_menu')?.blur();
  }

  /** While the menu is open nothing on the page can be reached: a tap there lands below it, and closes the menu. */
  #closeMenu = ({ target, currentTarget }: MouseEvent) => {
    if (this.state.showMenu && target === currentTarget) actions.hideMenu();
  };

  override render() {
    const { location, params, children } = this.props;
    const { showMenu, hasSideMenu } = this.state;
    const path = location.pathname;
    return (
      <ShcUpdateOverlay path={path}>
        {/* oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions */}
        <div
          className={classes('main-container with_menu', hasSideMenu && 'has_menu', pageName(path))}
          onClick={this.#closeMenu}
        >
          {hasSideMenu && (
            <SideMenu
              visible={showMenu}
              align="left"
              path={path}
              scenarioId={params.scenarioId}
              hide={() => actions.hideMenu()}
            />
          )}
          <PageLayers path={path}>
            <PageArea
              path={path}
              id="children-render"
              className={showMenu ? 'scaled' : undefined}
              inert={showMenu}
            >
              {children}
            </PageArea>
          </PageLayers>
        </div>
      </ShcUpdateOverlay>
    );
  }
}
