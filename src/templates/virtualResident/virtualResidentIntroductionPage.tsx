/*
 * Shows the opening page of the wizard: two things to do, each with its picture, then a tip, with
 * one button to go on. It keeps no state and touches no view model. The optional route params pass
 * straight through into the path that begin opens, so the place the wizard was started for is not
 * lost on the way. The exported page is the plain component wrapped by asFirstStepOf.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { WizardCancelHeader } from '../../ruleEditor/wizardCancelHeader.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemInfo, ListItemMain } from '../../ui/lists/listItems.tsx';
import '../../ui/lists/sectionHeaders.css';
import { Markup } from '../../ui/markup.tsx';
import { FullbleedContainer, MainContentFrame, MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { PageTitle } from '../../ui/pages/pageTitle.tsx';
import { asFirstStepOf } from '../pages/wizardPageGuard.tsx';
import './virtualResident.css';

const { clock, lamp } = staticConfig.generalStatic;

interface VirtualResidentIntroductionPageProps {
  params: { categoryId?: string; position?: string };
}

/** Replaced by the first step: a way back from there leads out of the wizard. */
function VirtualResidentIntroduction({ params }: VirtualResidentIntroductionPageProps) {
  // Both params are optional. The defaults keep the word undefined out of the path built below:
  // with categoryId a and position 3 it ends in /a/3.
  const { categoryId = '', position = '' } = params;
  const begin = () => NavigationHistoryCache.goInto(`/virtualResidentTimespanPage/${categoryId}/${position}`);
  const todo = (number: 1 | 2, picture: string) => (
    <MainContentWithSides className="list_item" side={<img className="todo_picture" src={picture} alt="" />}>
      <h3 aria-level={2}>{coreLocalise(`AbstractScenarioVirtualResident_intro_Todo${number}Title`)}</h3>
      <p>{coreLocalise(`AbstractScenarioVirtualResident_intro_Todo${number}Text`)}</p>
    </MainContentWithSides>
  );
  return (
    <FullbleedContainer
      buttonText={coreLocalise('AbstractScenarioVirtualResident_intro_Button')}
      onButtonClick={begin}
    >
      <WizardCancelHeader title="" redirectLink={NavigationHistoryCache.getBackUrl()} />
      <MainContentFrame>
        <div className="section_header large">
          <PageTitle>
            <Markup as="span" text={coreLocalise('AbstractScenarioVirtualResident_intro_Headline')} />
          </PageTitle>
        </div>
        <ListItemInfo>{coreLocalise('AbstractScenarioVirtualResident_intro_Subline')}</ListItemInfo>
        {todo(1, clock)}
        {todo(2, lamp)}
        <ListItemMain isTopLevel title={coreLocalise('AbstractScenarioVirtualResident_intro_TippTitle')}>
          <p>{coreLocalise('AbstractScenarioVirtualResident_intro_TippText')}</p>
        </ListItemMain>
      </MainContentFrame>
    </FullbleedContainer>
  );
}

export const VirtualResidentIntroductionPage = asFirstStepOf('VirtualResident')(VirtualResidentIntroduction);
