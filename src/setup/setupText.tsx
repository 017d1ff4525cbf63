/*
 * Draws localised instructions as list items, either as one paragraph with links and markup or as
 * numbered steps of plain text.
 */
import type { TextTag } from '../config/laterTexts.ts';
import { replaceLinks } from '../text/linkPlaceholders.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemInfo } from '../ui/lists/listItems.tsx';
import { Markup } from '../ui/markup.tsx';
import './setupText.css';

/** One paragraph of an instruction. */
export function SetupText({ tag, resourceUrl }: { tag: TextTag; resourceUrl?: string }) {
  return (
    <ListItemInfo className="setup_text">
      <Markup text={replaceLinks(coreLocalise(tag), resourceUrl)} />
    </ListItemInfo>
  );
}

/** What to do, one after the other. */
export function SetupSteps({ tags }: { tags: readonly TextTag[] }) {
  // The tag is also the key of its step, so it must not appear twice in one list.
  return (
    <ListItemInfo className="setup_text">
      <ol className="setup_steps">
        {tags.map((tag) => (
          <li key={tag}>{coreLocalise(tag)}</li>
        ))}
      </ol>
    </ListItemInfo>
  );
}
