let isEchoing = false;

/** Whether a field tells its owner right now what the owner has given it. */
export const isEcho = (): boolean => isEchoing;

export function echo(tell: () => void): void {
  isEchoing = true;
  try {
    tell();
  } finally {
    isEchoing = false;
  }
}
