import { wording } from './parts/wording.ts';

const slide = (name: string) => ({ Title: `${name}Title`, Description: `${name}Text` });

export const roomsTip = {
  localization: wording({
    RoomsTitle: ['Sort your devices', 'Geräte ordnen'],
    RoomsText: [
      "Press {icon='@generalStatic.System.Add'} to add a room, then give each device its place.",
      "Mit {icon='@generalStatic.System.Add'} legen Sie einen Raum an. Geben Sie dann jedem Gerät seinen Platz.",
    ],
  }),
  Slides: [slide('Rooms')],
};

export const rulesTip = {
  localization: wording({
    RulesTitle: ['Let your home work', 'Ihr Zuhause arbeiten lassen'],
    RulesText: [
      'A rule switches the light off when everybody has left.',
      'Eine Regel schaltet das Licht aus, wenn alle gegangen sind.',
    ],
  }),
  Slides: [slide('Rules')],
};
