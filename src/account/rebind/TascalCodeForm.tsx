import { useState } from 'react';
import { Button, ThemedInput, useScreenTaskStarter } from '@/ui/kit';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { showSignInError } from '../auth/failures';
import { getTascalUserInfo, type PublicProfile } from './bindApi';

interface TascalCodeFormProps {
  /**
   * Called when the code is valid. `owner` is the account in Tascal, the sibling app, that has
   * created the code.
   */
  onAccountFound: (code: string, owner: PublicProfile) => void;
}

/** A form for the code from the sibling app. Looks up the account that has created the code. */
export function TascalCodeForm({ onAccountFound }: TascalCodeFormProps) {
  const [code, setCode] = useState('');
  const { isBusy: isChecking, run } = useExclusiveTask();
  const beginWork = useScreenTaskStarter();

  const findAccount = async () => {
    const { isStillCurrent } = beginWork();
    try {
      const owner = await getTascalUserInfo(code);
      if (isStillCurrent()) onAccountFound(code, owner);
    } catch (error) {
      showSignInError(error);
    }
  };

  return (
    <>
      <ThemedInput
        accessibilityLabel="綁定碼"
        placeholder="綁定碼填在這裡…"
        value={code}
        onChangeText={setCode}
        autoCapitalize="none"
        autoCorrect={false}
        className="rounded-full border border-text/10 px-5 focus:border-primary"
      />
      <Button
        variant="confirm"
        disabled={!code || isChecking}
        aria-busy={isChecking}
        text="確認綁定"
        onPress={() => void run(findAccount)}
      />
    </>
  );
}
