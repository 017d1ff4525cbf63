import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { PageHeader } from '../../ui/pages/pageElements.tsx';
import { SvgButton } from '../../ui/svgButton.tsx';

export interface TopNavProps {
  title: string;
  backButton?: boolean;
  /** Comes before the step back. */
  onBack?: () => void;
  skipButton?: { route: string; text: string; clickHandler?: () => void };
}

/** The header of a step. */
export function TopNav({ title, backButton, onBack, skipButton }: TopNavProps) {
  const goBack = () => {
    onBack?.();
    NavigationHistoryCache.goBack();
  };
  const skip = () => {
    skipButton!.clickHandler?.();
    NavigationHistoryCache.goTo(skipButton!.route);
  };
  return (
    <PageHeader
      title={title}
      action={
        skipButton && (
          <button type="button" className="button_skip" onClick={skip}>
            {skipButton.text}
          </button>
        )
      }
    >
      {/* A virtual unit's owner begins at a question: nothing lies before it. */}
      {backButton && NavigationHistoryCache.currentIndex > 0 && (
        <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={goBack} />
      )}
    </PageHeader>
  );
}
