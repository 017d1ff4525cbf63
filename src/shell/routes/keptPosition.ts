import { useLayoutEffect } from 'react';
import { returnTo } from '../../ui/pages/scrollArea.ts';

let left: { path: string; position: number } | undefined;

/**
 * Draws nothing. A pause of the phone or a lost network takes the page away and makes it anew: it then stands where it
 * stood. By navigation a page goes only when the frame is back at its top. To be drawn before the page, which is still
 * there then.
 */
export function KeptPosition({ path }: { path: string }) {
  useLayoutEffect(() => {
    const area = document.querySelector('.main_page_wrapper');
    if (!area) return undefined;
    const end = left?.path === path && left.position > 0 ? returnTo(area, left.position) : undefined;
    left = undefined;
    return () => {
      end?.();
      left = { path, position: area.scrollTop };
    };
  }, [path]);
  return null;
}
