import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { WayBack } from '../ui/lists/growingList.tsx';
import { scrollAreaOf } from '../ui/pages/scrollArea.ts';

/** Around a long list: whoever comes back from one of its entries finds it where it was. */
export function KeptPlace({ children }: { children: ReactNode }) {
  const list = useRef<HTMLDivElement>(null);
  const way = useRef(getStore('scrollState').state.position);
  useLayoutEffect(() => {
    if (way.current) scrollAreaOf(list.current!).scrollTo({ top: way.current, behavior: 'instant' });
    way.current = 0;
  }, []);
  return (
    // A tap may open a page, from where the way back leads to this place.
    <div ref={list} onClickCapture={() => actions.saveScrollPosition()}>
      <WayBack value={way}>{children}</WayBack>
    </div>
  );
}
