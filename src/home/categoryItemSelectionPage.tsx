import type { TextTag } from '../config/laterTexts.ts';
import { sortCheckBoxItems } from '../data/domain/arrayHelpers.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { type CheckBoxItem, CheckBoxPanel } from '../ui/choices/checkBoxPanel.tsx';
import { ListItemMain } from '../ui/lists/listItems.tsx';
import { MainContentFrame, PageWithHeader } from '../ui/pages/pageElements.tsx';

interface CategoryItemSelectionPageProps {
  titleTag: TextTag;
  itemsTag: TextTag;
  labelTag?: TextTag;
  /** Made anew for each drawing: the panel writes its ticks into them. */
  items: CheckBoxItem[];
  multipleSelection?: boolean;
  /** Each tick is handed over at once, so that no way out of the page loses it. */
  onChange: (selectedIds: string[]) => void;
}

/** The frame of the pages on which the user ticks what a category shows. */
export function CategoryItemSelectionPage(props: CategoryItemSelectionPageProps) {
  const { titleTag, itemsTag, labelTag, items, multipleSelection, onChange } = props;
  return (
    <PageWithHeader
      title={coreLocalise(titleTag)}
      button="back"
      buttonHandler={() => NavigationHistoryCache.goBack()}
    >
      <MainContentFrame>
        {items.length > 0 ? (
          <CheckBoxPanel
            headerName={coreLocalise(itemsTag)}
            allItemsLabel={labelTag && coreLocalise(labelTag)}
            items={sortCheckBoxItems(items)}
            isSelectAllHide={!labelTag}
            multipleSelection={multipleSelection}
            defaultExpanded
            showIcon
            onChange={({ selectedIds }) => onChange(selectedIds)}
          />
        ) : (
          <ListItemMain title={coreLocalise('NoItemsTag')} isTopLevel />
        )}
      </MainContentFrame>
    </PageWithHeader>
  );
}
