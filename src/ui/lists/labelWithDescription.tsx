import { coreLocalise } from '../../text/localisationHelpers.ts';
import './labelWithDescription.css';

/** Both are tag or text. */
export function LabelWithDescription({ text, description }: { text?: string; description?: string }) {
  return (
    <div className="label_with_description">
      <h2 className="label">{text && coreLocalise(text, true)}</h2>
      {description && <p>{coreLocalise(description, true)}</p>}
    </div>
  );
}
