import { coreLocalise } from '../../text/localisationHelpers.ts';
import './labelWithDescription.css';

/** Both are tag or text. */
export function LabelWithDescription({ text, description }: { text?: string; description?: string }) {
  return (
    <div className="label_with_description">
      <span className="label">{text && coreLocalise(text, true)}</span>
      {description && <p>{coreLocalise(description, true)}</p>}
    </div>
  );
}
