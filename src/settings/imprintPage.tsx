/*
 * Draws the imprint as a fixed series of text blocks under a header that leads back to the legal
 * page. All wording comes from tags that are localised while rendering.
 */
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemMain } from '../ui/lists/listItems.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';

/** The tag of each block's title, and of its lines. */
const blocks = [
  ['CompanyNameTag', 'CompanyStreetTag', 'CompanyCityTag'],
  ['ManagementBoardTag', 'Chairman1Tag', 'Chairman2Tag'],
  ['CompanyHeadquartersTag', 'RegistrationDataTag'],
] as const;

/** Who is behind the app. */
export function ImprintPage() {
  // The first tag of a block becomes its title and the rest its paragraphs, so the third block has
  // one paragraph. Tags double as React keys and must stay unique among their siblings.
  return (
    <>
      <Header
        localisedTitle={coreLocalise('ImprintTag')}
        onClick={() => NavigationHistoryCache.goBackTo('/legal')}
      />
      <MainContentFrame>
        {blocks.map(([title, ...lines]) => (
          <ListItemMain key={title} title={coreLocalise(title)} isTopLevel>
            {lines.map((line) => (
              <p key={line}>{coreLocalise(line)}</p>
            ))}
          </ListItemMain>
        ))}
      </MainContentFrame>
    </>
  );
}
