import { router } from 'expo-router';
import { startOver } from '@/session';
import { Button, ThemedText } from '@/ui/kit';
import { MovePicture } from './MovePicture';
import { MAX_STEP } from './RegisterProgressNavbar';
import { endRegistration } from './registration';
import { StepPage } from './StepPage';

function leaveFor(tab: '/(tabs)' | '/(tabs)/discover-role'): void {
  endRegistration();
  startOver(tab);
}

/** Offers to bring an account over from the sibling app. */
export const ImportPage = () => (
  <StepPage
    step={MAX_STEP}
    title="是否用tascal帳號覆蓋本帳號"
    foot={
      <>
        <Button
          variant="cancel"
          text="暫不考慮"
          onPress={() => leaveFor('/(tabs)/discover-role')}
        />
        <Button
          variant="confirm"
          text="前往遷移"
          onPress={() => {
            leaveFor('/(tabs)');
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
    <MovePicture />
  </StepPage>
);
