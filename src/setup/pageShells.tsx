import { type ReactNode, useEffect } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemIFrame } from '../ui/lists/listItems.tsx';
import {
  FullbleedContainer,
  type FullbleedContainerProps,
  MainContentFrame,
  PageWithHeader,
} from '../ui/pages/pageElements.tsx';
import { PageTitle } from '../ui/pages/pageTitle.tsx';
import './pageShells.css';

export interface NetworkSettingsPageProps {
  title?: ReactNode;
  /** Else one step back. */
  goBack?: () => void;
  disableBackButton?: boolean;
  className?: string;
  /** Of the illustration. */
  iframeSrc?: string;
  children?: ReactNode;
}

/** An illustration and what there is to say about it. */
export function NetworkSettingsPage(props: NetworkSettingsPageProps) {
  const { title, goBack, disableBackButton, className, iframeSrc, children } = props;
  return (
    <PageWithHeader
      title={title}
      className={className}
      button={disableBackButton ? undefined : 'back'}
      buttonHandler={() => (goBack ? goBack() : NavigationHistoryCache.goBack())}
    >
      <MainContentFrame>
        {iframeSrc && <ListItemIFrame src={iframeSrc} />}
        {children}
      </MainContentFrame>
    </PageWithHeader>
  );
}

export interface FTUPageProps extends NetworkSettingsPageProps {
  /** With a continue button at the end. */
  fullBleed?: boolean;
  continueButtonText?: ReactNode;
  nextPageUrl?: string;
  /** Called without `nextPageUrl`. */
  handleNext?: () => void;
  nextButtonDisabled?: boolean;
  fullBleedPendingAnimation?: boolean;
}

/** One step of the first set-up. */
export function FTUPage(props: FTUPageProps) {
  const { fullBleed, continueButtonText, nextPageUrl, handleNext } = props;
  const { nextButtonDisabled, fullBleedPendingAnimation, ...page } = props;
  if (!fullBleed) return <NetworkSettingsPage {...page} />;
  return (
    <FullbleedContainer
      buttonText={continueButtonText ?? coreLocalise('ContinueButtonCaption')}
      onButtonClick={() => (nextPageUrl ? NavigationHistoryCache.goTo(nextPageUrl) : handleNext?.())}
      buttonDisabled={nextButtonDisabled}
      pendingAnimation={fullBleedPendingAnimation}
    >
      <NetworkSettingsPage {...page} />
    </FullbleedContainer>
  );
}

/** The app's sign at the top of each step. */
export function AppHeader() {
  return (
    <div className="app_header">
      <img src={staticConfig.constants.homeIcon} alt="" />
    </div>
  );
}

/** Around all steps under "/firstTimeUse", which is no step itself. */
export function Main({ children }: { children?: ReactNode }) {
  const isStep = Boolean(children);
  useEffect(() => {
    if (!isStep) NavigationHistoryCache.goInto('/getStart');
  }, [isStep]);
  return (
    <div className="setup_frame">
      <AppHeader />
      {children}
    </div>
  );
}

interface FullScreenPageProps extends FullbleedContainerProps {
  /** Reaches from edge to edge. */
  picture: ReactNode;
  title: ReactNode;
}

/** A step that begins something new: one large picture and few words. */
export function FullScreenPage({ picture, title, children, ...button }: FullScreenPageProps) {
  return (
    <FullbleedContainer {...button} className="full_screen_page">
      {picture}
      <div className="full_screen_text">
        <PageTitle>{title}</PageTitle>
        {children}
      </div>
    </FullbleedContainer>
  );
}
