import { type ComponentType, useEffect, useState } from 'react';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { MainContentPendingAnimation } from '../../ui/pages/progress.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { getController } from '../templateControllerFactory.ts';
import { templateViewHolder } from '../templateViewHolder.ts';
import { useUpToDateAnswers } from './upToDateAnswers.tsx';

// Links, reloads and steps back open a wizard's pages also while there is no view, or another template's. Such a page
// would fail, or save over the wrong scenario.

type Page = ComponentType<any>;
type Params = Record<string, string | undefined>;

/**
 * False while the home is being loaded anew: what the caches hold is outdated then. A page made at that moment would
 * offer it, and the one that saves would write it into rules. A page that is there already stays.
 */
function useLoadedHome(): boolean {
  const isLoading = useStore('restart', ({ checking }) => checking);
  const [isLoaded, setLoaded] = useState(!isLoading);
  if (!isLoading && !isLoaded) setLoaded(true);
  return isLoaded;
}

const guardedBy =
  (mayOpen: (params: Params) => boolean) =>
  (Guarded: Page): Page => {
    function Guard(props: { params: Params }) {
      const [isOpen] = useState(() => mayOpen(props.params));
      useEffect(() => {
        if (!isOpen) leave();
      }, [isOpen]);
      return isOpen ? <Guarded {...props} /> : null;
    }
    return function GuardedPage(props) {
      useUpToDateAnswers();
      if (!useLoadedHome()) return <MainContentPendingAnimation />;
      // The same page of another template is another page.
      return <Guard key={props.params.templateId} {...props} />;
    };
  };

/** Past all steps: the phone's back key leads through them once the rule is saved. */
const leave = (): void =>
  NavigationHistoryCache.giveWayTo(NavigationHistoryCache.getBackUrlFrom('/deleteScenario', '/scenarios'));

/** For the first page of a wizard: it begins anew when there is nothing to go on with. */
export const asFirstStepOf = (templateId: string) =>
  guardedBy(() => {
    if (!templateViewHolder.isViewOf(templateId, false)) getController(templateId, undefined, true);
    return true;
  });

/** For pages that only a new scenario goes through. */
export const asStepOf = (templateId: string) =>
  guardedBy(() => templateViewHolder.isViewOf(templateId, false));

/** For pages that also edit a stored scenario. */
export const asEditPageOf = (templateId: string) =>
  guardedBy(() => templateViewHolder.isViewOf(templateId, true));

/** The same two for pages that serve all templates: the route names it. */
export const asStepOfAny = guardedBy(({ templateId = '' }) => templateViewHolder.isViewOf(templateId, false));
export const asEditPageOfAny = guardedBy(({ templateId = '' }) =>
  templateViewHolder.isViewOf(templateId, true),
);

/**
 * For the first page of an edit. A stored scenario is edited from its summary: with none behind, a new one was mended
 * here after a refusal, and the way back leads here once more when it is saved.
 */
export const asStartOfEdit = guardedBy(({ templateId = '' }) => {
  const summary = NavigationHistoryCache.getFilteredBackUrl(['summaryViewAbstractScenario'], [], '');
  return templateViewHolder.isViewOf(templateId, summary !== '');
});
