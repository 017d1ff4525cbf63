/** Below 0 when the first one is older. Versions are no decimals: 1.10 is newer than 1.9. */
export function compareVersions(one: string, other: string): number {
  const [numbers, others] = [one, other].map((version) => version.split('.').map(Number)) as [
    number[],
    number[],
  ];
  for (let place = 0; place < Math.max(numbers.length, others.length); place++) {
    const difference = (numbers[place] ?? 0) - (others[place] ?? 0);
    if (difference) return difference;
  }
  return 0;
}
