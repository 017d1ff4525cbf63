/*
 * Puts its children in a section under a small header, whose text is looked up by titleTag.
 */
import type { ReactNode } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SectionHeaderWithContent } from './sectionHeaders.tsx';

export function ScenarioSummary({ titleTag, children }: { titleTag: string; children?: ReactNode }) {
  return <SectionHeaderWithContent title={coreLocalise(titleTag)}>{children}</SectionHeaderWithContent>;
}
