import { enterWithStoredSignIn } from '../../signIn/storedSignIn.ts';
import { SplashPicture } from './splashPicture.tsx';
import { useWhenReady } from './useWhenReady.ts';

/** The first picture, until it is known who is here. */
export function SplashPage() {
  useWhenReady(() => enterWithStoredSignIn());
  return <SplashPicture />;
}
