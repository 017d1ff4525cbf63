/** Whether a capability type ends with the suffix, and holds it nowhere else. */
export function endsWithSuffix(capabilityType: string, suffix: string): boolean {
  const place = capabilityType.indexOf(suffix);
  return place >= 0 && place + suffix.length === capabilityType.length;
}
