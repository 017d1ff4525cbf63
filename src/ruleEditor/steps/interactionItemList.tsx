import { entityCache } from '../../data/storage/entityCache.ts';
import { DeviceListItem } from '../../tiles/deviceListItem.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';

export interface InteractionItemListProps {
  /** Of the type "devices" the items are ids, of any other texts. */
  data?: { items: string[]; type: string };
}

export const InteractionItemList = ({ data }: InteractionItemListProps) => (
  <div className="interaction_items">
    {data?.items.map((item, position) => {
      const key = `item_${position}`;
      if (data.type !== 'devices') return <ListItemMain key={key}>{item}</ListItemMain>;
      const device = entityCache.devices.get(item);
      // It may have left the home.
      return (
        device && (
          <DeviceListItem
            key={key}
            device={device}
            extendedViewTag="True"
            dontRedirect
            infoHidden
            buttonHidden
          />
        )
      );
    })}
  </div>
);
