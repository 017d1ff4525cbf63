/** Marks of a scenario, rule or interaction, as the stored record keeps them. */
export type Tags = Record<string, string>;

/** Only the first tag of the record counts. */
export function findByTag<T extends { tags: Tags }>(list: readonly T[], record: Tags): T | undefined {
  const [name] = Object.keys(record);
  if (name === undefined) return undefined;
  return list.find(({ tags }) => Object.hasOwn(tags, name) && tags[name] === record[name]);
}
