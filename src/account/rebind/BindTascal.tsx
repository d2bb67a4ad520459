import { useState, type ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useProfile } from '@/core/profile';
import {
  BottomSafeAreaView,
  FormScrollView,
  FullScreenLoading,
  Navbar,
  ThemedText,
} from '@/ui/kit';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { SignedInOnly } from '../sign-in/SignedInOnly';
import type { PublicProfile } from './bindApi';
import { TascalCodeForm } from './TascalCodeForm';
import { AccountMoveCodeHint } from './AccountMoveCodeHint';
import { ConfirmAccountMoveModal } from './ConfirmAccountMoveModal';
import { LinkedSiblingAppAccountCard } from './LinkedSiblingAppAccountCard';
import { BackUpSiblingAppDataButton } from './BackUpSiblingAppDataButton';
import { moveAccountFromTascal } from './moveAccountFromTascal';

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
  const { uid2 } = useProfile().profile;
  /** The account in the sibling app that the user must confirm. */
  const [foundAccount, setFoundAccount] = useState<{ code: string; owner: PublicProfile }>();
  const { isBusy: isMoving, run } = useExclusiveTask();

  const moveFoundAccount = () => {
    if (!foundAccount) return;
    setFoundAccount(undefined);
    void run(() => moveAccountFromTascal(foundAccount.code));
  };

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
          {uid2 ? (
            <LinkedSiblingAppAccountCard uid={uid2} />
          ) : (
            <TascalCodeForm onAccountFound={(code, owner) => setFoundAccount({ code, owner })} />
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
        nickname={foundAccount?.owner.nickname ?? ''}
        visible={foundAccount !== undefined}
        onCancel={() => setFoundAccount(undefined)}
        onConfirm={moveFoundAccount}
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
