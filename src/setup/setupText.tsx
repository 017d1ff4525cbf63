import { replaceLinks } from '../text/linkPlaceholders.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemInfo } from '../ui/lists/listItems.tsx';
import { Markup } from '../ui/markup.tsx';

/** One paragraph of an instruction. */
export function SetupText({ tag }: { tag: string }) {
  return (
    <ListItemInfo className="setup_text">
      <Markup text={replaceLinks(coreLocalise(tag))} />
    </ListItemInfo>
  );
}
