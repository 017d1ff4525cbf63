import DOMPurify from 'dompurify';
import { type JSX, type KeyboardEvent, memo, useMemo } from 'react';
import { unbrokenMarkup } from './unbroken.tsx';

export interface MarkupProps {
  text?: string;
  as?: keyof JSX.IntrinsicElements;
  className?: string;
  id?: string;
  role?: 'status';
  /** Links read like the words around them: for texts within a row that is a link itself. */
  withoutLinks?: boolean;
}

const options = { FORBID_TAGS: ['style', 'form'] };

const linkless = { FORBID_TAGS: [...options.FORBID_TAGS, 'a'], FORBID_ATTR: ['data-link'] };

/** Comes last: whatever changes markup behind it may let in what it kept out. */
function cleaned(text: string, withoutLinks = false): string {
  // Most texts are plain, and a long list has hundreds of them.
  if (!/[<&]/.test(text)) return text;
  const body = DOMPurify.sanitize(text, { ...(withoutLinks ? linkless : options), RETURN_DOM: true })!;
  for (const link of body.querySelectorAll<HTMLElement>('[data-link]:not(a)')) {
    link.setAttribute('role', 'link');
    link.tabIndex = 0;
  }
  return body.innerHTML;
}

function followLink(event: KeyboardEvent): void {
  const target = event.target as HTMLElement;
  if (event.key === 'Enter' && target.matches('[data-link]:not(a)')) target.click();
}

/** The only place that turns text into markup. A tap on a `data-link` is answered for the whole app at start-up. */
export const Markup = memo(function Markup({ text = '', as = 'div', withoutLinks, ...others }: MarkupProps) {
  const Element = as as 'div';
  const html = useMemo(() => ({ __html: cleaned(unbrokenMarkup(text), withoutLinks) }), [text, withoutLinks]);
  return <Element {...others} dangerouslySetInnerHTML={html} onKeyDown={followLink} />;
});
