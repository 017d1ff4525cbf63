import type { ErrorRecord } from '../../records/records.ts';

/** Sends a failed request once more, where its failure offers that. */
export async function retryOnce<T>(request: Promise<T>): Promise<T> {
  try {
    return await request;
  } catch (error) {
    const { retry, errorcode } = error as Partial<ErrorRecord>;
    if (!retry) throw error;
    return (await retry(errorcode!)) as T;
  }
}
