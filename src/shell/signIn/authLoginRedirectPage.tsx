import { useEffect } from 'react';
import { redirectToLogin } from './accountRedirects.ts';

export function AuthLoginRedirect() {
  useEffect(() => void redirectToLogin(), []);
  return null;
}
