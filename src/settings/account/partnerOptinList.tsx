/*
 * Shows the consents of the partners as check boxes, with the legal texts below them. The partners
 * are copied into state, `layOut` picks from them what is drawn, and a tick replaces the copy and
 * hands it to the caller.
 */
import { useState } from 'react';
import { CheckBox } from '../../ui/choices/checkBox.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { Markup } from '../../ui/markup.tsx';
import {
  getObjectionText,
  getOptoutInfo,
  getReplacedText,
  type Optin,
  type Partner,
} from './partnerOptins.ts';

/** The maker's own entry. */
const ownName = 'Tavolu';

/**
 * Missing and empty texts draw nothing, so `layOut` may leave gaps in its list.
 */
const PartnerInfo = ({ text }: { text: string | undefined }) =>
  text ? (
    <ListItemInfo>
      <Markup text={text} />
    </ListItemInfo>
  ) : null;

const accessesData = ({ type }: Optin): boolean => type === 'PartnerDataAccess';

/** The opt-ins that are asked for, and the texts below them. */
function layOut(partners: readonly Partner[]): { optins: Optin[]; texts: (string | undefined)[] } {
  // A single partner is shown just when it is the maker itself: 'Power' alone leaves both `own`
  // and `other` undefined, and the list stays empty.
  const own = partners.length > 1 ? partners.find(({ name }) => name === ownName) : undefined;
  const other = partners.find(({ name }) => (partners.length > 1 ? name !== ownName : name === ownName));
  const ofOther = other?.optins ?? [];
  const withOptout = ofOther.some(accessesData) ? getOptoutInfo(other) : undefined;
  return own
    ? {
        optins: [...(own.optins ?? []), ...ofOther.filter(accessesData)],
        texts: [getObjectionText(own), withOptout],
      }
    : { optins: ofOther, texts: [getObjectionText(other), withOptout] };
}

interface PartnerOptinListProps {
  partners: Partner[];
  onChange?: (partners: Partner[]) => void;
}

/** The user's consents. Nothing is sent from here: `onChange` gets changed copies of the partners. */
export function PartnerOptinList({ partners, onChange }: PartnerOptinListProps) {
  const [given, setGiven] = useState(partners);
  const [current, setCurrent] = useState(partners);
  // New props replace the local choices during the render, so the old ones are not painted first.
  if (given !== partners) {
    setGiven(partners);
    setCurrent(partners);
  }

  const choose = (boxId: string, accepted: boolean) => {
    // 'optin_5' gives 5.
    const id = Number(boxId.split('_').at(-1));
    // Each opt-in with this id changes, also one that stands under two partners.
    const changed = current.map((partner) => ({
      ...partner,
      optins: partner.optins?.map((optin) => (optin.id === id ? { ...optin, accepted } : optin)),
    }));
    setCurrent(changed);
    onChange?.(changed);
  };

  const { optins, texts } = layOut(current);
  return (
    <>
      {optins.map(({ id, descriptions, accepted }, position) => (
        <CheckBox
          key={`${id} ${position}`}
          id={`optin_${id}`}
          isCheckBoxLeftSide
          label={descriptions?.[0] && <Markup as="span" text={getReplacedText(descriptions[0])} />}
          checked={accepted}
          onChange={(change) => choose(change.id, change.checked)}
        />
      ))}
      {texts.map((text, position) => (
        <PartnerInfo key={position} text={text} />
      ))}
    </>
  );
}
