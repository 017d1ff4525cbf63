/*
 * Draws parts of the page for the user's own account: the choice of the mail language, the link to
 * the web shop, and the questions asked before an account is deleted or a home is left. The parts
 * keep no state of their own and send nothing. What they show comes in as props, and answers go
 * back through the callbacks of the caller.
 */
import { languageService } from '../../text/languageService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ChildPanelSelector } from '../../ui/choices/childPanelSelector.tsx';
import { SwitchSelectBox } from '../../ui/choices/switchSelectBox.tsx';
import { DeleteDeviceModal } from '../../ui/dialogs/deleteDeviceModal.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { SectionHeaderMain } from '../../ui/lists/sectionHeaders.tsx';

/** Where the choice of the language stands on the way back from its page. */
export const mailLanguageEntry = 'EditOwnerUser';

/**
 * There is no callback for a new choice: the caller has to look it up under `mailLanguageEntry`,
 * the name that the selector gets here.
 */
export function MailLanguageChoice({ language }: { language: string }) {
  // The languages hang below one made-up parent, whose id '1' must stay the same as
  // `selectedItem`.
  const children = languageService.languages.map(({ Code, Name }) => ({ id: Code, label: Name }));
  return (
    <>
      <SectionHeaderMain>{coreLocalise('CommunicationLanguageTag')}</SectionHeaderMain>
      <ListItemInfo>{coreLocalise('CommunicationLanguageDescTag')}</ListItemInfo>
      <ChildPanelSelector
        componentName={mailLanguageEntry}
        items={[{ id: '1', label: coreLocalise('LanguagesTag'), children }]}
        isVirtualParent
        selectedItem="1"
        selectedChildItem={language}
        backPageTitle={coreLocalise('CommunicationLanguageTag2')}
        hideSectionHeader
        hideCollapsible
        hideChildArrow
        hideChildItemIcon
        editScrollTop
      />
    </>
  );
}

interface ShopLinkProps {
  isLinked: boolean;
  onRemove: () => void;
}

/** The link to the account at the web shop. It can only be made there. */
export function ShopLink({ isLinked, onRemove }: ShopLinkProps) {
  // The switch is fixed at on, so it goes away when `isLinked` turns false, not by the tap itself.
  return (
    <>
      <SectionHeaderMain>{coreLocalise('WebshopLinkTag')}</SectionHeaderMain>
      <ListItemInfo>
        {coreLocalise(isLinked ? 'ExistWebshopLinkDesc' : 'NonexistentWebshopLinkDesc')}
      </ListItemInfo>
      {isLinked && (
        <SwitchSelectBox
          value="webShop"
          label={coreLocalise('WebShopToogleTag')}
          checked
          onChange={onRemove}
        />
      )}
    </>
  );
}

interface QuestionProps {
  show: boolean;
  onDelete: () => void;
  onCancel: () => void;
}

/**
 * `isOwner` is taken out before the spread, so it picks the body text and is not passed on to the
 * dialog.
 */
export const DeleteOwnerAccountModal = ({ isOwner, ...props }: QuestionProps & { isOwner: boolean }) => (
  <DeleteDeviceModal
    {...props}
    customText={{
      title: coreLocalise('OwnerDeleteConfirmTitleTag'),
      body: coreLocalise(isOwner ? 'DeleteAccountWithGuestsTag' : 'OwnerDeleteConfirmBodyTag'),
      proceed: coreLocalise('DeleteMyAccountTag'),
    }}
  />
);

export const RemoveOwnerFromShcModal = (props: QuestionProps) => (
  <DeleteDeviceModal
    {...props}
    customText={{
      title: coreLocalise('OwnerRemoveConfirmTitleTag'),
      body: coreLocalise('OwnerRemoveConfirmBodyTag'),
      proceed: coreLocalise('RemoveMeFromThisShcTag'),
    }}
  />
);
