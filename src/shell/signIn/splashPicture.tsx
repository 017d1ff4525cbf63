import { staticConfig } from '../../config/staticConfig.ts';

/** The same as in the index page and on the phone's own splash screen. */
export function SplashPicture() {
  return (
    <div className="splash_screen">
      <img src={staticConfig.constants.homeIcon} alt="Brivola" width="96" height="96" />
    </div>
  );
}
