/*
 * Draws items as rows and hands the clicked row's item to the caller. It keeps no selection of its
 * own: the tick moves when the caller passes a new selectedItem. With no items, a message stands
 * in place of the list.
 */
import type { ReactNode } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListGroup, ListGroupItem } from '../../ui/lists/listGroup.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { Tick } from './templateDevicePickList.tsx';

interface Item {
  id: string;
  label: string;
}

export interface SingleSelectionListProps<I extends Item> {
  items: readonly I[];
  /**
   * Compared by id alone, so an outdated copy of the item still marks its row.
   */
  selectedItem?: Pick<I, 'id'>;
  onSelectionChanged: (item: I) => void;
  /** What stands in the row, in place of the label. */
  itemPlaceHolderCallback?: (item: I) => ReactNode;
}

export function SingleSelectionList<I extends Item>({
  items,
  selectedItem,
  onSelectionChanged,
  itemPlaceHolderCallback,
}: SingleSelectionListProps<I>) {
  if (items.length === 0)
    return <ListItemMain>{coreLocalise('AbstractScenarioNoItemsFoundTag')}</ListItemMain>;
  return (
    <ListGroup>
      {items.map((item) => {
        const isChosen = item.id === selectedItem?.id;
        // A callback result of null or undefined falls back to the label, while false or an empty
        // string would leave the row blank.
        return (
          <ListGroupItem key={item.id} active={isChosen} onClick={() => onSelectionChanged(item)}>
            <MainContentWithSides action={isChosen && <Tick />}>
              {itemPlaceHolderCallback?.(item) ?? item.label}
            </MainContentWithSides>
          </ListGroupItem>
        );
      })}
    </ListGroup>
  );
}
