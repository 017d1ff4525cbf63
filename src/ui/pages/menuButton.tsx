/*
 * Renders the link that opens the side menu by calling the showMenu action, with its tap handling
 * supplied by tappable.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { SvgIcon } from '../svgIcon.tsx';
import { tappable } from '../tappable.ts';
import '../svgButton.css';

/** Opens the side menu; the left side of a page header. */
export function MenuButton() {
  return (
    <a
      id="hamburger_menu"
      className="button_icon home show_menu"
      href="#"
      {...tappable((event) => {
        // Otherwise the browser would follow the "#" and change the address.
        event.preventDefault();
        actions.showMenu();
      })}
    >
      <SvgIcon iconName={staticConfig.generalStatic.Header.Menu} altText="SvgAlt_ButtonMenu" />
    </a>
  );
}
