import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cn } from '@/core/app';
import { checkText } from '@/core/moderation';
import { useProfile } from '@/core/profile';
import { useAtomValue } from '@/core/state';
import { DANGER_TEXT_CLASS, ThemedInput, ThemedText } from '@/ui/kit';
import { UserFacingError } from '../auth/failures';
import { UserNameMaxLength } from '../profile';
import { ProceedButton } from '../sign-in/ProceedButton';
import { OnlyDuringRegistration } from './OnlyDuringRegistration';
import { firstNameFromAppleAtom } from './registration';
import { RegistrationStepPage } from './RegistrationStepPage';
import { useRegistrationStep } from './useRegistrationStep';

function UsernameStep() {
  const { t } = useTranslation();
  const { profile, update } = useProfile();
  const [typed, setTyped] = useState<string>();
  const givenName = useAtomValue(firstNameFromAppleAtom).slice(0, UserNameMaxLength);
  // Prefill the field with the name from the profile, or else with the name from Apple. The profile
  // already has a name if the user has completed this step before.
  const name = typed ?? (profile.name || givenName);

  const save = async () => {
    if (!name.trim()) throw new UserFacingError('请输入你的昵称');
    const { isApproved } = await checkText(name, 'PERSONA_INPUT');
    if (!isApproved) throw new UserFacingError('换一个昵称吧');
    await update({ name });
  };
  const { isBusy, submit } = useRegistrationStep(save, () => router.push('/register/profile'));

  return (
    <RegistrationStepPage
      step={1}
      title={t('填写你的昵称')}
      note={t('取个喜欢的名字，AI 会一直这么叫你')}
      footer={
        <ProceedButton disabled={!name} isBusy={isBusy} text={t('下一步')} onPress={submit} />
      }
    >
      <ThemedInput
        autoFocus
        accessibilityLabel={t('昵称')}
        placeholder={t('请输入你的昵称')}
        value={name}
        onChangeText={setTyped}
        onSubmitEditing={name ? submit : undefined}
        maxLength={UserNameMaxLength}
        autoComplete="nickname"
        returnKeyType="done"
        className="mt-12 h-16 w-full max-w-[420px] rounded-full border border-transparent bg-surface px-6 text-center text-[22px] leading-7 focus:border-primary"
      />
      <ThemedText
        type="sm"
        className={cn(
          'mt-2.5',
          name.length >= UserNameMaxLength ? DANGER_TEXT_CLASS : 'text-text/70',
        )}
      >
        {name.length}/{UserNameMaxLength}
      </ThemedText>
    </RegistrationStepPage>
  );
}

/** The step in which new users enter their nickname. */
export const UsernamePage = () => (
  <OnlyDuringRegistration>
    <UsernameStep />
  </OnlyDuringRegistration>
);
