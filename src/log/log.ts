import loglevel from 'loglevel';

/** The levelled logger of the whole app. What becomes of its lines is settled in `logSetup.ts`. */
export const log = loglevel;
