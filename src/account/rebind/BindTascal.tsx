import { openURL } from 'expo-linking';
import { useState, type ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useProfile } from '@/core/profile';
import type { UserProfile } from '@/model';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import {
  BottomSafeAreaView,
  Button,
  FormScrollView,
  FullScreenLoading,
  Navbar,
  ThemedText,
} from '@/ui/kit';
import { API_ERROR_TOAST } from '../auth/failures';
import { SignedInOnly } from '../sign-in/SignedInOnly';
import type { PublicProfile } from './bindApi';
import { AccountJoinCodeForm } from './AccountJoinCodeForm';
import { AccountJoinCodeHint } from './AccountJoinCodeHint';
import { ConfirmAccountMoveModal } from './ConfirmAccountMoveModal';
import { JoinedAccountCard } from './JoinedAccountCard';
import { moveAccount } from './moveAccount';

/** The URL scheme that opens the sibling app. */
const TASCAL_URL_SCHEME = process.env.EXPO_PUBLIC_TASCAL_SCHEME ?? '';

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
 * Opens the backup screen of the sibling app. If that is not possible, for example in browsers,
 * asks the user to open the sibling app.
 */
async function openTascalBackup(): Promise<void> {
  const showHint = () => toast.error('請在裝有tascal的手機上打開tascal進行備份', API_ERROR_TOAST);
  if (isWeb || !TASCAL_URL_SCHEME) {
    showHint();
    return;
  }
  try {
    await openURL(`${TASCAL_URL_SCHEME}://more/syncData`);
  } catch {
    showHint();
  }
}

/**
 * The last steps of moving an account from the sibling app: the user enters a code, and confirms
 * the move of the account that has created the code.
 */
function useAccountMove(reloadProfile: () => Promise<UserProfile>) {
  const [foundAccount, setFoundAccount] = useState<{ code: string; owner: PublicProfile }>();
  const [isMoving, setIsMoving] = useState(false);

  /** Never rejects: `moveAccount` shows its errors. */
  const confirm = async () => {
    if (!foundAccount) return;
    setFoundAccount(undefined);
    setIsMoving(true);
    try {
      await moveAccount(foundAccount.code, reloadProfile);
    } finally {
      setIsMoving(false);
    }
  };

  return {
    /**
     * The owner of the account that will be moved. Undefined unless the user is being asked to
     * confirm the move.
     */
    foundOwner: foundAccount?.owner,
    askToConfirm: (code: string, owner: PublicProfile) => setFoundAccount({ code, owner }),
    cancel: () => setFoundAccount(undefined),
    confirm,
    isMoving,
  };
}

/**
 * Shows the steps for moving an account from the sibling app into this app: the backup in the
 * sibling app, the code, and the last confirmation.
 */
function AccountMoveInstructions() {
  const { profile, refetch } = useProfile();
  const { foundOwner, askToConfirm, cancel, confirm, isMoving } = useAccountMove(refetch);

  return (
    <View className="flex-1 bg-background">
      <Navbar title="tascal帳號遷移" />
      <FormScrollView contentContainerStyle={PAGE_STYLE}>
        <InstructionStep label="第一步：" text="將tascal升級至v1.6.3版本及以上" />
        <InstructionStep label="第二步：" text="備份tascal聊天記錄">
          <Button variant="linear" text="點擊前往備份" onPress={openTascalBackup} />
        </InstructionStep>
        <InstructionStep label="第三步：" text="獲取綁定碼（非用戶id）">
          <AccountJoinCodeHint />
        </InstructionStep>
        <InstructionStep label="第四步：" text="填寫綁定碼（非用戶id）">
          {profile.uid2 ? (
            <JoinedAccountCard uid={profile.uid2} />
          ) : (
            <AccountJoinCodeForm onFound={askToConfirm} />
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
