import { coreLocalise } from '../../text/localisationHelpers.ts';
import { TextArea } from '../../ui/fields/textArea.tsx';

/** What the user is told in place of a fan that runs. */
export const MouldNotice = () => (
  <section>
    <TextArea
      id="mouldNotice"
      labelHtml={coreLocalise('MouldReductionSetUpNotificationHeaderTag')}
      value={coreLocalise('MouldReductionSetUpNotificationMessageBoxTag')}
      maximumLength={60}
      readOnly
    />
  </section>
);
