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

/** Whether the devices of an open category have come up to where the buttons float. */
function isOverOpenCategory(): boolean {
  const top = window.innerWidth < wideWindow ? 30 : 200;
  const below = document
    .elementsFromPoint(window.innerWidth / 2, top)
    .find((element) => !element.closest('.home_buttons'));
  return Boolean(below?.closest('.category_panel.open > .panel_body'));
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
