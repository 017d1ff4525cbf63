import { assure } from '../../data/domain/assure.ts';
import { getPartners, putOptin } from '../../data/transport/accountOperations.ts';
import { answersOf, flag, list, record, text } from '../../records/readRecords.ts';
import { escapeMarkup } from '../../text/escapeMarkup.ts';

export interface PartnerText {
  /** Markup. */
  text: string;
  links?: PartnerLink[];
}
interface PartnerLink {
  placeholder: string;
  url: string;
  label: string;
}
export interface Optin {
  id: number;
  type: string;
  accepted?: boolean;
  /** The first one is the label. */
  descriptions?: PartnerText[];
}
export interface Partner {
  name: string;
  optins?: Optin[];
  legalInfo?: PartnerText[];
  objectionInfo?: PartnerText[];
  optoutInfo?: PartnerText[];
}

const link = record<PartnerLink>({ placeholder: text, url: text, label: text }, 'placeholder');
const textList = list(record<PartnerText>({ text, links: list(link) }, 'text'));
const optin = record<Optin>({ type: text, accepted: flag, descriptions: textList }, 'id');
const partner = record<Partner>({
  name: text,
  optins: list(optin),
  legalInfo: textList,
  objectionInfo: textList,
  optoutInfo: textList,
});

/** The partners that ask for data, with their texts in the user's language. */
export const loadPartners = (): Promise<Partner[]> =>
  getPartners().then((answer) => answersOf(partner)(answer) ?? []);

const storeOptin = (id: number, accepted: boolean) =>
  assure({
    send: () => putOptin(id, { accepted }),
    read: loadPartners,
    isIn: (partners = []) => {
      const stored = partners.flatMap(({ optins = [] }) => optins).find((each) => each.id === id);
      return stored && Boolean(stored.accepted) === accepted;
    },
  });

/** Takes choices by the ids of their opt-ins. Fails with the first one that could not be stored. */
export const putOptins = (choices: Record<number, boolean>): Promise<unknown[]> =>
  Promise.all(Object.entries(choices).map(([id, accepted]) => storeOptin(Number(id), accepted)));

/** The text with its links: each takes the place of the first placeholder of its name. */
export const getReplacedText = ({ text, links = [] }: PartnerText): string =>
  links.reduce(
    (filled, { placeholder, url, label }) =>
      filled.replace(
        placeholder,
        () => `<span target="_blank" data-link="${escapeMarkup(url)}">${escapeMarkup(label)}</span>`,
      ),
    text,
  );

export function getPartnerText(
  partner: Partner | undefined,
  key: 'legalInfo' | 'objectionInfo' | 'optoutInfo',
): string | undefined {
  const text = partner?.[key]?.[0];
  return text && getReplacedText(text);
}

/** @public */
export const getLegalText = (partner?: Partner) => getPartnerText(partner, 'legalInfo');
export const getObjectionText = (partner?: Partner) => getPartnerText(partner, 'objectionInfo');
export const getOptoutInfo = (partner?: Partner) => getPartnerText(partner, 'optoutInfo');
