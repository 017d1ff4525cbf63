import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { scrollAreaOf } from '../ui/pages/scrollArea.ts';

/** Around a long list: whoever comes back from one of its entries finds it where it was. */
export function KeptPlace({ children }: { children: ReactNode }) {
  const list = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const { position } = getStore('scrollState').state;
    if (position) scrollAreaOf(list.current!).scrollTo({ top: position, behavior: 'instant' });
  }, []);
  return (
    // A tap may open a page, from where the way back leads to this place.
    <div ref={list} onClickCapture={() => actions.saveScrollPosition()}>
      {children}
    </div>
  );
}
