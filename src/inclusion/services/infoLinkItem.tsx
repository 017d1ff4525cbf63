import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { ListItemAnchor, ListItemMain } from '../../ui/lists/listItems.tsx';

interface InfoLinkItemProps {
  /** `tag` is the text. Without an address there is only that. */
  link: { url?: string; tag: string };
}

/** Leads to a page outside the app. */
export function InfoLinkItem({ link: { url, tag } }: InfoLinkItemProps) {
  return url ? (
    <ListItemAnchor title={tag} opens="browser" onClick={() => platformAdapter.open(url)} />
  ) : (
    <ListItemMain title={tag} />
  );
}
