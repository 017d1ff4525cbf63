import { enterWithStoredSignIn } from '../../signIn/storedSignIn.ts';
import { SplashPicture } from './splashPicture.tsx';
import { useWhenReady } from './useWhenReady.ts';

/** The first picture, until the stored sign-in is read. */
export function SplashPage() {
  useWhenReady(() => enterWithStoredSignIn());
  return <SplashPicture />;
}
