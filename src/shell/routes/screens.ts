import { type ComponentType, createElement, lazy } from 'react';
import { AuthLoginRedirect } from '../signIn/authLoginRedirectPage.tsx';
import { AuthRedirectPage } from '../signIn/authRedirectPage.tsx';
import { LoadingPage } from '../signIn/loadingPage.tsx';
import { SplashPage } from '../signIn/splashPage.tsx';
import { TokenCodeLoadPage } from '../signIn/tokenCodeLoadPage.tsx';
import type { Screen } from './routeTable.ts';

/** On the way from the start to the home, so they come with the app. */
const atOnce: Record<string, Screen> = {
  AuthLoginRedirect,
  AuthRedirectPage,
  LoadingPage,
  SplashPage,
  TokenCodeLoadPage,
};

/**
 * Where the other screens live. A subsystem joins a screen to its route by one line here; until then the route shows
 * the page that says so.
 */
const loaders: Record<string, () => Promise<ComponentType<any>>> = {
  ChildSelectionPanelPage: async () =>
    (await import('../../ui/childSelectionPanelPage.tsx')).ChildSelectionPanelPage,
  HomeScreen: async () => (await import('../../home/homePage.tsx')).HomePage,
  LandingScreenWizard: async () =>
    (await import('../signIn/landingScreenWizardPage.tsx')).LandingScreenWizard,
  LocalLoginPage: async () => (await import('../signIn/localLoginPage.tsx')).LocalLoginPage,
  SmartAppBannerPage: async () => (await import('../signIn/smartAppBannerPage.tsx')).SmartAppBannerPage,
};

export const joinedScreens = [...Object.keys(atOnce), ...Object.keys(loaders)];

export function screenNamed(name: string): Screen {
  const atHand = atOnce[name];
  if (atHand) return atHand;
  const load = loaders[name];
  return lazy(async () => {
    if (load) return { default: await load() };
    const { NotBuiltPage } = await import('../frame/notBuiltPage.tsx');
    return { default: (props: object) => createElement(NotBuiltPage, { ...props, name }) };
  }) as Screen;
}
