/*
 * Draws a localised label as a small section header, or, when there is a description, as a heading
 * with the localised description in a paragraph below it.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SectionHeaderSmall } from './sectionHeaders.tsx';
import './labelWithDescription.css';

/** Both are tag or text. */
export function LabelWithDescription({ text, description }: { text?: string; description?: string }) {
  const label = text && coreLocalise(text, true);
  if (!description) return <SectionHeaderSmall>{label}</SectionHeaderSmall>;
  return (
    <div className="label_with_description">
      <h2 className="label">{label}</h2>
      <p>{coreLocalise(description, true)}</p>
    </div>
  );
}
