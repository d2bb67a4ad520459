import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useProfile } from '@/core/profile';
import {
  BottomSafeAreaView,
  FormScrollView,
  FullScreenLoading,
  Navbar,
  ThemedText,
} from '@/ui/kit';
import { SignedInOnly } from '../sign-in/SignedInOnly';
import { TascalCodeForm } from './TascalCodeForm';
import { AccountMoveCodeHint } from './AccountMoveCodeHint';
import { ConfirmAccountMoveModal } from './ConfirmAccountMoveModal';
import { LinkedSiblingAppAccountCard } from './LinkedSiblingAppAccountCard';
import { BackUpSiblingAppDataButton } from './BackUpSiblingAppDataButton';
import { useAccountMoveConfirmation } from './useAccountMoveConfirmation';

const PAGE_STYLE = { gap: 12, paddingHorizontal: 16, paddingBottom: 32, paddingTop: 8 };

function InstructionStep({
  label,
  text,
  children,
}: {
  label: string;
  text: string;
  children?: ReactNode;
}) {
  return (
    <View className="gap-3 rounded-[20px] bg-surface p-4">
      <ThemedText type="moment">
        <Text className="font-bold">{label}</Text>
        {text}
      </ThemedText>
      {children}
    </View>
  );
}

/**
 * The steps for moving an account from the sibling app: make a backup there, copy a code there,
 * enter the code here, and confirm the move.
 */
function AccountMoveInstructions() {
  const { profile, refetch } = useProfile();
  const { foundOwner, askToConfirm, cancel, confirm, isMoving } =
    useAccountMoveConfirmation(refetch);

  return (
    <View className="flex-1 bg-background">
      <Navbar title="tascal帳號遷移" />
      <FormScrollView contentContainerStyle={PAGE_STYLE}>
        <InstructionStep label="第一步：" text="將tascal升級至v1.6.3版本及以上" />
        <InstructionStep label="第二步：" text="備份tascal聊天記錄">
          <BackUpSiblingAppDataButton />
        </InstructionStep>
        <InstructionStep label="第三步：" text="獲取綁定碼（非用戶id）">
          <AccountMoveCodeHint />
        </InstructionStep>
        <InstructionStep label="第四步：" text="填寫綁定碼（非用戶id）">
          {profile.uid2 ? (
            <LinkedSiblingAppAccountCard uid={profile.uid2} />
          ) : (
            <TascalCodeForm onAccountFound={askToConfirm} />
          )}
        </InstructionStep>
        <View className="gap-1 px-2 pt-2">
          <ThemedText type="moment" role="heading" className="font-bold">
            注意
          </ThemedText>
          <ThemedText type="comment" className="text-text/70">
            1. 帳號遷移後，ombrin內現有的角色人設、聊天記錄、動態、餘額將清空
          </ThemedText>
          <ThemedText type="comment" className="text-text/70">
            2. 遷移操作僅可進行一次，且不可撤銷
          </ThemedText>
        </View>
        <BottomSafeAreaView />
      </FormScrollView>
      <ConfirmAccountMoveModal
        nickname={foundOwner?.nickname ?? ''}
        visible={foundOwner !== undefined}
        onCancel={cancel}
        onConfirm={() => void confirm()}
      />
      <FullScreenLoading visible={isMoving} />
    </View>
  );
}

/** The screen that guides users through moving an account from the sibling app into this app. */
export const BindTascal = () => (
  <SignedInOnly>
    <AccountMoveInstructions />
  </SignedInOnly>
);
