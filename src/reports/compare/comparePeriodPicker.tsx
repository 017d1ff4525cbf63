/*
 * Puts the list of choices inside an infinite scroll, within the overlay that draws title and
 * entries. It keeps no state: the caller owns the list, lengthens it on loadMore and closes the
 * picker.
 */
import { InfiniteScroll } from '../../ui/lists/infiniteScroll.tsx';
import { ListItemPendingAnimation } from '../../ui/lists/listItems.tsx';
import { type Choice, ChoiceOverlay } from '../choiceOverlay.tsx';

interface ComparePeriodPickerProps {
  title: string;
  periods: Choice[];
  /**
   * While this holds, scrolling may ask for more through loadMore.
   */
  hasMore: boolean;
  loadMore: () => void;
  onClose: () => void;
}

/** The periods to choose from; earlier ones come while one scrolls. */
export function ComparePeriodPicker({
  title,
  periods,
  hasMore,
  loadMore,
  onClose,
}: ComparePeriodPickerProps) {
  return (
    <ChoiceOverlay
      title={title}
      choices={periods}
      onClose={onClose}
      around={(list) => (
        <InfiniteScroll hasMore={hasMore} loadMore={loadMore} loader={<ListItemPendingAnimation />}>
          {list}
        </InfiniteScroll>
      )}
    />
  );
}
