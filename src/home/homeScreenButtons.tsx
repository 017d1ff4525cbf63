import { Component } from 'react';
import { classes } from '../ui/classes.ts';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { SvgButton } from '../ui/svgButton.tsx';

interface HomeScreenButtonsProps {
  /** The user may add things. */
  legit: boolean;
  onShow: () => void;
}

/** From here on the menu stands beside the page. */
const wideWindow = 1024;

/** Whether an open category has come up to where the buttons float, and where its name stays while its rows pass by. */
function isOverOpenCategory(): boolean {
  const panel = document.querySelector('.category_panel.open');
  if (!panel) return false;
  const { top, bottom } = panel.getBoundingClientRect();
  // Where it opens, it stands clear of them, give or take a pixel. Their middle is 44 pixels above.
  const clear = Number.parseFloat(getComputedStyle(panel).scrollMarginTop);
  const areRowsNear = () => panel.lastElementChild!.getBoundingClientRect().top < 200;
  const isNear = top < clear - 8 || (window.innerWidth >= wideWindow && areRowsNear());
  return isNear && bottom > clear - 44;
}

/** Float over the top of the home screen, and give way to the devices. */
export class HomeScreenButtons extends Component<HomeScreenButtonsProps, { isHidden: boolean }> {
  override state = { isHidden: false };

  override componentDidMount(): void {
    // The page scrolls, not the window: its events come by in the capture phase only.
    window.addEventListener('scroll', this.#look, true);
    window.addEventListener('resize', this.#look);
  }

  override componentWillUnmount(): void {
    window.removeEventListener('scroll', this.#look, true);
    window.removeEventListener('resize', this.#look);
  }

  #look = (): void => {
    // A name that moves down from there would pass below them.
    if (document.querySelector('.home_screen.moving')) return;
    const isHidden = isOverOpenCategory();
    if (isHidden !== this.state.isHidden) this.setState({ isHidden });
  };

  override render() {
    const { legit, onShow } = this.props;
    return (
      <div className={classes('home_buttons', this.state.isHidden && 'hidden')}>
        <MenuButton />
        {legit && <SvgButton id="home_add_device" icon="add" alt="SvgAlt_HomeScreen_Add" onClick={onShow} />}
      </div>
    );
  }
}
