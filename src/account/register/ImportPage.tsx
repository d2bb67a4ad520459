import { router } from 'expo-router';
import { openScreenAndCloseOthers } from '@/session';
import { Button, ThemedText } from '@/ui/kit';
import { AccountMoveIllustration } from './AccountMoveIllustration';
import { MAX_STEP } from './RegisterProgressNavbar';
import { completeRegistration } from './registration';
import { RegistrationStepPage } from './RegistrationStepPage';

function completeRegistrationAndOpenTab(tab: '/(tabs)' | '/(tabs)/discover-role'): void {
  completeRegistration();
  openScreenAndCloseOthers(tab);
}

/** Offers to replace the new account with the user's account in the sibling app Tascal. */
export const ImportPage = () => (
  <RegistrationStepPage
    step={MAX_STEP}
    title="是否用tascal帳號覆蓋本帳號"
    footer={
      <>
        <Button
          variant="cancel"
          text="暫不考慮"
          onPress={() => completeRegistrationAndOpenTab('/(tabs)/discover-role')}
        />
        <Button
          variant="confirm"
          text="前往遷移"
          onPress={() => {
            completeRegistrationAndOpenTab('/(tabs)');
            router.navigate('/setting/bind-tascal');
          }}
        />
      </>
    }
  >
    <ThemedText type="moment" className="mt-4 max-w-[420px] px-2 text-text/75">
      {
        '用tascal帳號覆蓋本帳號，可一次性將tascal的角色人設、聊天記錄、動態、餘額遷移至ombrin。\n如您擁有tascal帳號，建議您進行遷移操作。'
      }
    </ThemedText>
    <AccountMoveIllustration />
  </RegistrationStepPage>
);
