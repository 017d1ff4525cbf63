import type { Texts } from './texts.ts';

/** The prompt for new terms and conditions. */
export const termsTexts = {
  TCDPModalTitle: ['Our terms have changed', 'Unsere Bedingungen haben sich geändert'],
  TCDPModalBody: [
    'Please read and accept the new terms and the privacy notice. Until then, your home can only be used in part.',
    'Bitte lesen und akzeptieren Sie die neuen Nutzungsbedingungen und Datenschutzhinweise. Bis dahin lässt sich Ihr Zuhause nur eingeschränkt steuern.',
  ],
  ViewAndAcceptButtonTag: ['Read and accept', 'Lesen und akzeptieren'],
  IgnoreButtonTag: ['Not now', 'Jetzt nicht'],
} satisfies Texts;
