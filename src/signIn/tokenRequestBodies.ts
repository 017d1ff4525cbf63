// The names of the fields and their order are what the authentication server expects.

export const prepareDataForCode = (code: string, redirectAddress: string) => ({
  Code: code,
  Grant_Type: 'authorization_code',
  Redirect_Uri: redirectAddress,
});

/**
 * Without a scope the field is undefined, and `JSON.stringify` leaves it out of the payload.
 */
export const prepareDataForLogin = (userName: string, password: string, scope?: string) => ({
  UserName: userName,
  Password: password,
  Grant_Type: 'password',
  Scope: scope,
});

export const prepareDataForRefresh = (refreshToken: string) => ({
  Grant_Type: 'refresh_token',
  Refresh_Token: refreshToken,
});

interface RequestPayload {
  payload: string;
  mode: 'Basic';
  credentials: string;
}

/**
 * `JSON.stringify` keeps the order in which the body's fields were written. The client's
 * credentials are handed over beside the payload and are no part of it.
 */
export const prepareRequestPayload = (clientCredentials: string, body: object): RequestPayload => ({
  payload: JSON.stringify(body),
  mode: 'Basic',
  credentials: clientCredentials,
});
