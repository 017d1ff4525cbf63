import { coreLocalise } from '../../text/localisationHelpers.ts';
import { TextArea } from '../../ui/fields/textArea.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';

/** What the user is told in place of a fan that runs. */
export const MouldNotice = () => (
  <section>
    <ListItemInfo>{coreLocalise('MouldReductionSetUpNotificationDescriptionTag')}</ListItemInfo>
    <TextArea
      id="mouldNotice"
      labelHtml={coreLocalise('MouldReductionSetUpNotificationHeaderTag')}
      value={coreLocalise('MouldReductionSetUpNotificationMessageBoxTag')}
      maximumLength={60}
      readOnly
    />
  </section>
);
