import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { CommunityPostDraft, Contact } from '@/model';
import { Button, goBackOrToTabs, Navbar, useKeyboardPadding, type AvatarProps } from '@/ui/kit';
import { useCommunityTracking } from '../home';
import { useCommunityAiGuard } from '../jobs';
import { CommunityAiUsageNoticeModal } from '../notices';
import { CommunityAuthorAvatar } from '../post';
import { PostByline } from './PostByline';
import { CommentSettingScopeNotice } from './CommentSettingScopeNotice';
import { PostComposerBar } from './PostComposerBar';
import { PostDraftImage } from './PostDraftImage';
import { COMMUNITY_POST_MAX_LENGTH, PostField } from './PostField';
import { useAiCommentSwitch } from './useAiCommentSwitch';
import { useCommunityPostDraft } from './useCommunityPostDraft';
import { useConfirmLeavingComposer } from './useConfirmLeavingComposer';
import { usePublishPost } from './usePublishPost';

interface PostComposerProps {
  draftKey: string;
  /** The role whose community will contain the post. */
  role: Contact;
  author: { name: string; avatar?: AvatarProps['uri'] };
  onPublish: (draft: CommunityPostDraft) => Promise<void>;
}

/** The form for a new post: its text, image and settings. */
export function PostComposer({ draftKey, role, author, onPublish }: PostComposerProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const tracking = useCommunityTracking('COMMUNITY_CREATE_POST', role);
  const guard = useCommunityAiGuard();
  const keyboardPadding = useKeyboardPadding(bottom);
  const hasAiCommentsByDefault = guard.settings.autoGenerateComments;
  const { draft, change, pickImage, removeImage, deleteDraft, deleteDraftIfUnchanged } =
    useCommunityPostDraft(draftKey, hasAiCommentsByDefault);
  const { content, imageUri, autoGenerateComments } = draft;
  const isEmpty = !content.trim() && !imageUri;
  const { isPublishing, publish } = usePublishPost({ tracking, onPublish, deleteDraftIfUnchanged });
  const commentSwitch = useAiCommentSwitch({
    isOn: autoGenerateComments,
    isOnByDefault: hasAiCommentsByDefault,
    onChange: (isOn) => change({ autoGenerateComments: isOn }),
    runWithAiNotice: guard.runWithAiNotice,
    tracking,
  });

  // Only the back button in the header asks for confirmation. The system's back button and the
  // swipe gesture close the screen immediately, and keep the saved draft.
  const confirmLeaving = useConfirmLeavingComposer(deleteDraft);

  function pressPublish(): void {
    if (autoGenerateComments) guard.runWithAiNotice(() => void publish(draft));
    else void publish(draft);
  }

  return (
    <Animated.View className="flex-1 bg-surface dark:bg-black" style={keyboardPadding}>
      <Navbar
        transparent
        title={t('发布动态')}
        onPressBack={isEmpty ? goBackOrToTabs : confirmLeaving}
        right={
          <Button
            text={t(isPublishing ? '发布中...' : '发布')}
            variant="secondary"
            disabled={isEmpty || isPublishing || content.length > COMMUNITY_POST_MAX_LENGTH}
            className="min-h-9 self-center rounded-full px-[18px]"
            textClassName="text-[15px] leading-5"
            onPress={pressPublish}
          />
        }
      />
      <ScrollView
        className="flex-1"
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="flex-row gap-3 px-4 pb-6 pt-3"
      >
        <CommunityAuthorAvatar kind="user" size={40} uri={author.avatar} name={author.name} />
        <View className="min-w-0 flex-1">
          <PostByline name={author.name} roleName={role.name} />
          <PostField text={content} role={role} onChange={(text) => change({ content: text })} />
          {imageUri ? (
            <PostDraftImage
              name={imageUri}
              onPick={() => void pickImage()}
              onRemove={removeImage}
            />
          ) : null}
        </View>
      </ScrollView>
      <PostComposerBar
        textLength={content.length}
        hasAiComments={autoGenerateComments}
        onToggleComments={commentSwitch.change}
        onPickImage={imageUri ? undefined : () => void pickImage()}
      />
      {commentSwitch.isScopeNoticeVisible ? (
        <CommentSettingScopeNotice onClose={commentSwitch.closeScopeNotice} />
      ) : null}
      <CommunityAiUsageNoticeModal
        visible={guard.showAiNotice}
        onClose={guard.closeAiNotice}
        onConfirm={guard.confirmAiNotice}
      />
    </Animated.View>
  );
}
