let last = 0;

/** Ties an input to its label and its message, for classes, which have no hook for it. */
export const newElementId = (): string => `input_${++last}`;
