import { staticConfig } from '../../config/staticConfig.ts';
import { enterWithStoredSignIn } from '../../signIn/storedSignIn.ts';
import { useWhenReady } from './useWhenReady.ts';

/** The first picture, until it is known who is here. */
export function SplashPage() {
  useWhenReady(() => enterWithStoredSignIn());
  return (
    <div className="splash_screen">
      <img src={staticConfig.constants.homeIcon} alt="Brivola" width="96" height="96" />
    </div>
  );
}
