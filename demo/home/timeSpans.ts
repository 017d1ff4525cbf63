export const hour = 3_600_000;
export const day = 24 * hour;

/** Good enough for made-up habits: the home keeps one offset all year. */
export const homeOffset = hour;
