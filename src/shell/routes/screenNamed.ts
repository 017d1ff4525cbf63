import type { ComponentType } from 'react';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { loadPluginEnvironment } from '../../pluginApi/pluginEvaluator.ts';
import { hasEdits } from '../../ui/pages/changeTracker.ts';
import { leavingQuestion } from '../frame/leavingQuestion.ts';
import { AuthLoginRedirect } from '../signIn/authLoginRedirectPage.tsx';
import { AuthRedirectPage } from '../signIn/authRedirectPage.tsx';
import { LandingScreenWizard } from '../signIn/landingScreenWizardPage.tsx';
import { LoadingPage } from '../signIn/loadingPage.tsx';
import { SplashPage } from '../signIn/splashPage.tsx';
import { TokenCodeLoadPage } from '../signIn/tokenCodeLoadPage.tsx';
import { lateScreen } from './lateScreen.tsx';
import type { Screen } from './routeTable.ts';
import type { Loader } from './screens.ts';

/** On the way from the start to the home, so they come with the app. */
const atOnce: Record<string, Screen> = {
  AuthLoginRedirect,
  AuthRedirectPage,
  LandingScreenWizard,
  LoadingPage,
  SplashPage,
  TokenCodeLoadPage,
};

/** Screens for those who are not signed in yet. With them nothing is lost. */
const outside: Record<string, Loader> = {
  LocalLoginPage: async () => (await import('../signIn/localLoginPage.tsx')).LocalLoginPage,
  SmartAppBannerPage: async () => (await import('../signIn/smartAppBannerPage.tsx')).SmartAppBannerPage,
};

export const earlyScreens = [atOnce, outside].flatMap(Object.keys);

async function fromInside(name: string): Promise<ComponentType<any>> {
  const { inside } = await import('./screens.ts');
  return inside[name]!();
}

async function withTexts(name: string): Promise<ComponentType<any>> {
  const [screen] = await Promise.all([fromInside(name), import('../../config/laterTexts.ts')]);
  return screen;
}

const HomeScreen = lateScreen(() => withTexts('HomeScreen'));

/** Also what its plug-ins need. Failures don't matter: what is missing is fetched again when the screen is shown. */
export function fetchHomeScreen(): void {
  for (const part of [HomeScreen.fetch(), loadPluginEnvironment()]) part.catch(() => {});
}

const isHalfMade = (): boolean =>
  hasEdits() || leavingQuestion(NavigationHistoryCache.getHistoryObj().location.pathname) !== undefined;

/** Steps of something that is lost with the page, such as the way to a central unit, say so by `isStep`. */
export function screenNamed(name: string, isStep: boolean): Screen {
  // Side by side with the home's records, or while the password is typed.
  if (name === 'LoadingPage' || name === 'LocalLoginPage') fetchHomeScreen();
  if (name === 'HomeScreen') return HomeScreen;
  if (outside[name]) return lateScreen(outside[name]);
  // The way to a central unit only begins there.
  const isLost = () => (isStep && name !== 'GetStartPage') || isHalfMade();
  return atOnce[name] ?? lateScreen(() => withTexts(name), undefined, isLost);
}
