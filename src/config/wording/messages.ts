import type { Texts } from './texts.ts';

/** The messages of the home. */
export const messageTexts = {
  NoMessages: ['No messages yet', 'Noch keine Nachrichten'],
  Accessibility_Message_Read: ['Read', 'Gelesen'],
  Accessibility_Message_Unread: ['Unread', 'Ungelesen'],
  Accessibility_Message_Alert: ['Warning', 'Warnung'],
} satisfies Texts;
