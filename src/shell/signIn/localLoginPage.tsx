/*
 * Draws a form that signs in with a user name and a password and, once that has succeeded, empties
 * the data whose switches are on. The input lives in the component's own state: a submit passes
 * the name and password to `login`, then the switches to `clearAppData`, and only then leaves
 * through `redirectAfterLogin`. A failed sign-in or clearing gives the form back for another try.
 * The second button takes the other way in, through `redirectToLogin`.
 */
import { useState } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { clearAppData } from '../../data/domain/storageReset.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { log } from '../../log/log.ts';
import { redirectToLogin } from '../../signIn/accountRedirects.ts';
import { login, redirectAfterLogin } from '../../signIn/authentication.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { SwitchSelectBox } from '../../ui/choices/switchSelectBox.tsx';
import { InputField } from '../../ui/fields/inputField.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { useWhenNobodyIsSignedIn } from './useWhenReady.ts';
import './localLoginPage.css';

/**
 * `option` names the key of the `options` state that a switch turns. `as const` keeps these names
 * as literal types, so the compiler checks `options[option]`; a new switch needs its key in the
 * initial state, too.
 */
const switches = [
  { value: 'CleanCache', tag: 'ClearCacheTag', option: 'clearAllAndHash' },
  { value: 'CleanUserStorage', tag: 'ClearUserStorageTag', option: 'clearAllUserStorage' },
  { value: 'DeleteScenarios', tag: 'DeleteScenariosTag', option: 'deleteScenarios' },
] as const;

/** Sign-in with user name and password, and what a developer may want to empty with it. Only in local builds. */
export function LocalLoginPage() {
  useWhenNobodyIsSignedIn();
  const [pending, setPending] = useState(false);
  const [userName, setUserName] = useState('');
  const [password, setPassword] = useState('');
  const [options, setOptions] = useState({
    clearAllAndHash: false,
    clearAllUserStorage: false,
    deleteScenarios: false,
  });

  const signIn = async () => {
    setPending(true);
    try {
      await login({ credentials: { userName, password } });
      // Waits for the sign-in, so a refused password empties nothing.
      await clearAppData(options);
      redirectAfterLogin();
    } catch (error) {
      log.warn('The sign-in with a password failed', error);
      // Lowered only on failure: after a success the form stays pending until the page is left.
      setPending(false);
      // When only the clearing has failed, the overlay of the sign-in still stands.
      actions.changePendingState(false);
    }
  };
  return (
    <InputForm onSave={() => void signIn()} pending={pending} pendingText="" noButton className="local_login">
      <img src={staticConfig.constants.homeIcon} alt="Brivola" width="72" height="72" />
      <InputField
        inputValue={userName}
        onChange={({ value }) => setUserName(value)}
        labelHtml={coreLocalise('UserNameTag')}
        placeholderText={coreLocalise('UserNameTag')}
        ignoreLocalization
        isExact
        required
      />
      <InputField
        inputValue={password}
        onChange={({ value }) => setPassword(value)}
        labelHtml={coreLocalise('PasswordTag')}
        placeholderText={coreLocalise('PasswordTag')}
        isPasswordInput
        required
      />
      {switches.map(({ value, tag, option }) => (
        <SwitchSelectBox
          key={value}
          value={value}
          label={coreLocalise(tag)}
          checked={options[option]}
          onChange={({ status }) => setOptions({ ...options, [option]: status })}
        />
      ))}
      <Button onClick={() => void signIn()}>{coreLocalise('LoginButtonTag')}</Button>
      <Button look="secondary" onClick={() => void redirectToLogin()}>
        {coreLocalise('LoginWithOAuthTag')}
      </Button>
    </InputForm>
  );
}
