import type { ComponentType } from 'react';
import { useHome } from '../../ui/useHome.tsx';
import { templateViewHolder } from '../templateViewHolder.ts';

/** Brings the answers of the wizard up to date whenever the home has changed. */
export function useUpToDateAnswers(): void {
  useHome();
  templateViewHolder.followHome();
}

export const withUpToDateAnswers = <P extends object>(Page: ComponentType<P>): ComponentType<P> =>
  function FollowingPage(props) {
    useUpToDateAnswers();
    return <Page {...props} />;
  };
