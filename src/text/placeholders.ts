/** Fills "{0}", "{1}", …; a placeholder without a value stays. */
export const fillByPosition = (template: string, ...values: unknown[]): string =>
  template.replace(/\{(\d+)\}/g, (placeholder, position: string) =>
    String(values[Number(position)] ?? placeholder),
  );

/** Texts at even positions, icon names at odd ones. */
export function getInfosFromTips(tip: string): string[] {
  const [first = '', ...pieces] = tip.split("{icon='");
  return [
    first,
    ...pieces.flatMap((piece) => {
      const [icon = '', ...rest] = piece.split("'}");
      return [icon, rest.join("'}")];
    }),
  ];
}
