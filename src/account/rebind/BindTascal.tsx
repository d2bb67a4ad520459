import { openURL } from 'expo-linking';
import { useState, type ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useProfile } from '@/core/profile';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import {
  BottomSafeAreaView,
  Button,
  FormScrollView,
  FullScreenLoading,
  Navbar,
  ThemedInput,
  ThemedText,
  useScreenTask,
} from '@/ui/kit';
import { API_ERROR_TOAST, showSignInError } from '../auth/failures';
import { SignedInOnly } from '../sign-in/SignedInOnly';
import { getTascalUserInfo, type PublicProfile } from './bindApi';
import { ConfirmAccountMoveModal } from './ConfirmAccountMoveModal';
import { LinkedAccount } from './LinkedAccount';
import { moveAccount } from './moveAccount';
import { CodeLocationHint } from './CodeLocationHint';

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

function BindingCodeForm({ onFound }: { onFound: (code: string, owner: PublicProfile) => void }) {
  const [code, setCode] = useState('');
  const [isChecking, setIsChecking] = useState(false);
  const beginWork = useScreenTask();

  const findAccount = async () => {
    setIsChecking(true);
    const { isStillCurrent } = beginWork();
    try {
      const owner = await getTascalUserInfo(code);
      if (isStillCurrent()) onFound(code, owner);
    } catch (error) {
      showSignInError(error);
    } finally {
      setIsChecking(false);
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
        onPress={findAccount}
      />
    </>
  );
}

/** The URL scheme that opens the sibling app. */
const TASCAL_URL_SCHEME = process.env.EXPO_PUBLIC_TASCAL_SCHEME ?? '';

/** Opens the backup screen of the sibling app. In browsers, explains where to find that screen. */
async function openTascalBackup(): Promise<void> {
  try {
    if (isWeb || !TASCAL_URL_SCHEME) throw new Error('The sibling app cannot be opened from here');
    await openURL(`${TASCAL_URL_SCHEME}://more/syncData`);
  } catch {
    toast.error('請在裝有tascal的手機上打開tascal進行備份', API_ERROR_TOAST);
  }
}

function MoveInstructions() {
  const { profile, refetch } = useProfile();
  const [foundAccount, setFoundAccount] = useState<{ code: string; owner: PublicProfile }>();
  const [isMoving, setIsMoving] = useState(false);

  const moveFoundAccount = async (code: string) => {
    setFoundAccount(undefined);
    setIsMoving(true);
    try {
      await moveAccount(code, refetch);
    } finally {
      setIsMoving(false);
    }
  };

  return (
    <View className="flex-1 bg-background">
      <Navbar title="tascal帳號遷移" />
      <FormScrollView contentContainerStyle={PAGE_STYLE}>
        <InstructionStep label="第一步：" text="將tascal升級至v1.6.3版本及以上" />
        <InstructionStep label="第二步：" text="備份tascal聊天記錄">
          <Button variant="linear" text="點擊前往備份" onPress={openTascalBackup} />
        </InstructionStep>
        <InstructionStep label="第三步：" text="獲取綁定碼（非用戶id）">
          <CodeLocationHint />
        </InstructionStep>
        <InstructionStep label="第四步：" text="填寫綁定碼（非用戶id）">
          {profile.uid2 ? (
            <LinkedAccount uid={profile.uid2} />
          ) : (
            <BindingCodeForm onFound={(code, owner) => setFoundAccount({ code, owner })} />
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
        visible={!!foundAccount}
        onCancel={() => setFoundAccount(undefined)}
        onConfirm={() => foundAccount && void moveFoundAccount(foundAccount.code)}
      />
      <FullScreenLoading visible={isMoving} />
    </View>
  );
}

/** The screen that guides users through moving an account from the sibling app into this app. */
export const BindTascal = () => (
  <SignedInOnly>
    <MoveInstructions />
  </SignedInOnly>
);
