/*
 * Shows the choices made for one category as a column of sections, each with a link to the page
 * where that choice is changed. Opening the page starts the edit in the updateCategory store, and
 * the sections are drawn from that store's state. Both the back key and the button in the header
 * save and then reset the edit. The reset takes the category out of the state, and that is what
 * makes the page leave.
 */
import type { ReactNode } from 'react';
import { getCategoryName } from '../categories/categoryHelpers.ts';
import { getCategorySettingsSummary } from '../categories/statusChoices.ts';
import type { TextTag } from '../config/laterTexts.ts';
import { actions } from '../data/stores/actionSets.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { byName } from '../text/nameOrder.ts';
import { BackKey } from '../ui/backKey.ts';
import { LabelWithDescription } from '../ui/lists/labelWithDescription.tsx';
import { ListItemLink } from '../ui/lists/listItems.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
import {
  getDefaultCameraStatement,
  getDeviceStatement,
  getReportStatement,
  getScenarioStatement,
} from './categoryEditStatements.ts';
import type { EditedCategory } from './updateCategoryStore.ts';

interface EditCategoryPageProps {
  params: { categoryId: string };
}

interface SectionProps {
  title: TextTag;
  line: TextTag;
  link: string;
  /**
   * Finished wording, unlike title and line, which are tags.
   */
  choice: string;
}

function Section({ title, line, link, choice }: SectionProps) {
  return (
    <section>
      <LabelWithDescription text={title} description={line} />
      <ListItemLink link={link} title={choice} />
    </section>
  );
}

/** What a category of the home screen shows. Whichever way back is taken, the choices are kept. */
export class EditCategoryPage extends StoreConnectedPage<EditCategoryPageProps, EditedCategory> {
  constructor(props: EditCategoryPageProps) {
    super(props);
    // The edit starts before the state is connected and followed: a missing category is the signal
    // to leave, so the one from the route has to be asked for first.
    actions.editCategory(props.params.categoryId);
    // The store's state is taken over whole, so its fields are read straight from this.state.
    this.connect('updateCategory', (state) => state);
    // Unknown, or saved.
    this.follow(
      () => Boolean(this.state.category),
      (isThere) => isThere || this.goBack(),
    );
  }

  /**
   * The order matters: the reset discards the choices that the save still needs. There is no
   * goBack() here because the missing category already triggers it; a second one would lead a step
   * too far.
   */
  #save = (): void => {
    actions.saveEditedCategory();
    actions.resetEditedCategory();
  };

  override render(): ReactNode {
    const { category, cameras, selectedStatus } = this.state;
    // Covers an unknown id and the time between the reset and leaving the page.
    if (!category) return null;
    const id: string = category.CategoryId;
    const status = getCategorySettingsSummary(category, selectedStatus);
    // Sections without a use are left out: cameras when there are none, the status when its
    // summary says hide, the report outside the energy category. The devices are ordered with
    // toSorted(), which makes a new array; sort() would reorder the one held in the state.
    return (
      <>
        <BackKey onPress={this.#save} />
        <PageHeader
          title={coreLocalise('EditCategoryTitleTag').replace('{CategoryName}', () =>
            getCategoryName(category),
          )}
        >
          <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={this.#save} />
        </PageHeader>
        <MainContentFrame>
          {cameras.length > 0 && (
            <Section
              title="ShortcutToCameraFeedsTag"
              line="ChooseCameraFeedsDescTag"
              link={`/selectCamera/${id}`}
              choice={getDefaultCameraStatement(this.state.defaultCamera)}
            />
          )}
          {!status.hide && (
            <Section
              title="StatusInformationTitle"
              line="StatusInformationBody"
              link={`/selectStatus/${id}`}
              choice={status.text}
            />
          )}
          <Section
            title="ShortcutToDevicesTag"
            line="ChooseDeviceDescTag"
            link={`/selectDevice/${id}`}
            choice={getDeviceStatement(
              this.state.selectedDevices.toSorted(byName(({ config }) => config?.name)),
            )}
          />
          <Section
            title="ShortcutToScenariosTag"
            line="ChooseScenarioDescTag"
            link={`/selectScenario/${id}`}
            choice={getScenarioStatement(this.state.selectedScenarios)}
          />
          {category.IsEnergyModule && (
            <Section
              title="ShortcutToReportTag"
              line="ChooseCategoryReportDescTag"
              link={`/selectReport/${id}`}
              choice={getReportStatement(this.state.selectedReport)}
            />
          )}
        </MainContentFrame>
      </>
    );
  }
}
