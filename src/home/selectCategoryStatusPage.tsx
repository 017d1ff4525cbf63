/*
 * Lets the user choose the status of a category, either from general options or from a list of
 * devices. The constructor names the category to the editing store and connects to it; each choice
 * goes out as an action and comes back as new state. Going back leads to the category's device
 * page, and saving is not done here.
 */
import type { ReactNode } from 'react';
import { getCategoryDeviceTitle, getCategoryName } from '../categories/categoryHelpers.ts';
import { getStatusSelectionSummary } from '../categories/statusChoices.ts';
import type { CategoryStatus } from '../data/storage/homepage.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { RadioButtonList } from '../ui/choices/radioButtonList.tsx';
import { MainContentFrame, PageWithHeader } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';

interface SelectCategoryStatusPageProps {
  params: { categoryId: string };
}

interface StatusState {
  category?: CategoryRecord;
  selectedStatus?: CategoryStatus;
}

/** What the line below the name of a category tells. */
export class SelectCategoryStatusPage extends StoreConnectedPage<SelectCategoryStatusPageProps, StatusState> {
  constructor(props: SelectCategoryStatusPageProps) {
    super(props);
    // Also opened directly, by a link.
    actions.editCategory(props.params.categoryId);
    // Only these two fields are taken over; the rest of the edited category plays no part in the
    // render.
    this.connect('updateCategory', ({ category, selectedStatus }) => ({ category, selectedStatus }));
  }

  override render(): ReactNode {
    const { category, selectedStatus } = this.state;
    // The store holds no category if the id in the link is not found.
    if (!category) return null;
    // Both lists get the same selected value, so together they act as one choice. Picking device
    // "a" sends StatusOption "Device" with DeviceId "a"; picking a general option sends DeviceId
    // undefined, because the store replaces the whole status and no earlier device may linger.
    const { statusOptionList, deviceList, selected } = getStatusSelectionSummary(category, selectedStatus);
    return (
      <PageWithHeader
        title={getCategoryName(category)}
        button="back"
        buttonHandler={() => this.goBackTo(`/editCategoryDevices/${category.CategoryId}`)}
      >
        <MainContentFrame>
          <RadioButtonList
            title={statusOptionList.length ? coreLocalise('ChooseStatus') : undefined}
            items={statusOptionList}
            propertyName="option"
            selected={selected}
            onChange={({ value }) => actions.setStatusSelection({ StatusOption: value, DeviceId: undefined })}
          />
          {deviceList.length > 0 && (
            <RadioButtonList
              title={getCategoryDeviceTitle(category)}
              items={deviceList}
              propertyName="device"
              selected={selected}
              onChange={({ value }) =>
                actions.setStatusSelection({ StatusOption: 'Device', DeviceId: value })
              }
            />
          )}
        </MainContentFrame>
      </PageWithHeader>
    );
  }
}
