import { useState, type ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useProfile } from '@/core/profile';
import {
  BottomSafeAreaView,
  Button,
  FieldScroll,
  FullScreenLoading,
  Navbar,
  ThemedInput,
  ThemedText,
  useScreenWork,
} from '@/ui/kit';
import { tellFailure } from '../auth/failures';
import { SignedInOnly } from '../sign-in/SignedInOnly';
import { getTascalUserInfo, type PublicProfile } from './bindApi';
import { ConfirmMoveModal } from './ConfirmMoveModal';
import { LinkedAccount } from './LinkedAccount';
import { moveAccount } from './moveAccount';
import { openTascalBackup } from './openTascal';
import { WhereTheCodeIs } from './WhereTheCodeIs';

const PAGE = { gap: 12, paddingHorizontal: 16, paddingBottom: 32, paddingTop: 8 };

function Step({ label, text, children }: { label: string; text: string; children?: ReactNode }) {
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

function CodeForm({ onFound }: { onFound: (code: string, owner: PublicProfile) => void }) {
  const [code, setCode] = useState('');
  const [isChecking, setIsChecking] = useState(false);
  const begin = useScreenWork();

  const check = async () => {
    setIsChecking(true);
    const { isHere } = begin();
    try {
      const owner = await getTascalUserInfo(code);
      if (isHere()) onFound(code, owner);
    } catch (error) {
      tellFailure(error);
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
        onPress={check}
      />
    </>
  );
}

function Steps() {
  const { profile, refetch } = useProfile();
  const [found, setFound] = useState<{ code: string; owner: PublicProfile }>();
  const [isMoving, setIsMoving] = useState(false);

  const move = async (code: string) => {
    setFound(undefined);
    setIsMoving(true);
    await moveAccount(code, refetch);
    setIsMoving(false);
  };

  return (
    <View className="flex-1 bg-background">
      <Navbar title="tascal帳號遷移" />
      <FieldScroll contentContainerStyle={PAGE}>
        <Step label="第一步：" text="將tascal升級至v1.6.3版本及以上" />
        <Step label="第二步：" text="備份tascal聊天記錄">
          <Button variant="linear" text="點擊前往備份" onPress={openTascalBackup} />
        </Step>
        <Step label="第三步：" text="獲取綁定碼（非用戶id）">
          <WhereTheCodeIs />
        </Step>
        <Step label="第四步：" text="填寫綁定碼（非用戶id）">
          {profile.uid2 ? (
            <LinkedAccount uid={profile.uid2} />
          ) : (
            <CodeForm onFound={(code, owner) => setFound({ code, owner })} />
          )}
        </Step>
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
      </FieldScroll>
      <ConfirmMoveModal
        nickname={found?.owner.nickname ?? ''}
        visible={!!found}
        onCancel={() => setFound(undefined)}
        onConfirm={() => found && void move(found.code)}
      />
      <FullScreenLoading visible={isMoving} />
    </View>
  );
}

/** Brings an account of the sibling app over, step by step. */
export const BindTascal = () => (
  <SignedInOnly>
    <Steps />
  </SignedInOnly>
);
