/*
 * Shows the profile of a template and, for visitors from Discover, a button that starts a chat
 * with it. The loader reads the route, loads the template together with the user's matching
 * contact, and passes both to the tracking and web link hooks. Once the template is there,
 * `TemplateRolePage` draws it with the footer that the loader has chosen. A contact alone is not
 * enough to draw the page, because the name, the avatar and the profile come from the template.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useRouteParams } from '@/core/routes';
import { RoleProfilePreview, shareRole } from '@/role-editor';
import { resolveBackgrounds } from '@/roles';
import {
  goBackOrToTabs,
  GradientButton,
  RoleProfileChromeButton,
  ShareGlass,
  ThemedText,
} from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { contactFromTemplate } from '../add/contactFromTemplate';
import { useStartChat } from '../add/useStartChat';
import { profileFromTemplate } from './profiles';
import { RoleNotLoadedPage } from './RoleNotLoadedPage';
import { useRolePageTracking } from './useRolePageTracking';
import { useTemplatePageData, type LoadedTemplate } from './useTemplatePageData';
import { isOpenedFromWeb } from './web-link/openFromWeb';
import { useWebLinkVisit } from './web-link/useWebLinkVisit';

interface TemplateRoleDetailParams {
  templateId: string;
  from: string;
  /** "true" if the user opened the page during sign-up. */
  isRegister: string;
  source_url: string;
}

/** Shows a template (a ready-made role), and lets the user start a chat with the role. */
export function TemplateRoleDetail() {
  const params = useRouteParams<TemplateRoleDetailParams>();
  // The key resets the page when a link opens another template.
  return <TemplateRoleDetailLoader key={params.templateId} params={params} />;
}

function TemplateRoleDetailLoader({ params }: { params: Partial<TemplateRoleDetailParams> }) {
  const { t } = useTranslation();
  // An id of nothing but spaces becomes an empty string. The key in `TemplateRoleDetail` uses the
  // id before it is trimmed.
  const templateId = params.templateId?.trim();
  const isRegister = params.isRegister === 'true';
  const isFromWeb = isOpenedFromWeb(params);
  const { template, chatRole, isLoading, retry } = useTemplatePageData(templateId);
  const { startChat, createLoading, isAddingOrAdded } = useStartChat({ isRegister });

  // Sign-up visits are tracked under their own names, for example "GUIDE_DEFAULT_CHARACTER_DETAIL"
  // instead of "DEFAULT_CHARACTER_DETAIL".
  const guide = isRegister ? 'GUIDE_' : '';
  useRolePageTracking({
    pageName: `${guide}DEFAULT_CHARACTER_DETAIL`,
    sourcePage: `${guide}DISCOVER_CHARACTER_LIST`,
    id: templateId,
    title: template?.name,
    chatRoleId: chatRole?.id,
  });
  // The page id comes from the route, so it is set from the first render, while the title follows
  // with the template. `shouldReport` is false during sign-up.
  const visit = {
    sourceUrl: params.source_url,
    linkId: templateId,
    page: { id: templateId, title: template?.name },
    chatRole,
    isUnavailable: !template && !isLoading,
    unavailableToastId: 'role-detail-unavailable',
    isAddingOrAdded,
    shouldReport: !isRegister,
  };
  // A hook must not be called conditionally, so visits that are not from the web pass `undefined`
  // instead of skipping the call.
  useWebLinkVisit(isFromWeb ? visit : undefined);

  if (!template) {
    return <RoleNotLoadedPage isLoading={isLoading} isFromWeb={isFromWeb} onRetry={retry} />;
  }
  // Built after the check above, so `buildCopy` can rely on a loaded template. The caller of
  // `buildCopy` supplies the id of the new copy.
  const source = {
    id: template.templateId,
    buildCopy: (copyId: string) => contactFromTemplate(template, copyId),
  };
  const openChat = () => startChat({ chatRole, source });
  // Only visitors from Discover can start a chat here. All others, for example from a link on the
  // web, only view the role.
  const canStartChat = params.from === 'discover-role';
  return (
    <TemplateRolePage
      template={template}
      roleId={chatRole?.serverId || chatRole?.id}
      footer={
        canStartChat ? (
          <GradientButton text={t('去聊天')} isBusy={createLoading} onPress={openChat} />
        ) : (
          <OfficialRoleNote />
        )
      }
    />
  );
}

function OfficialRoleNote() {
  const { t } = useTranslation();
  const { lineSecondary } = FIGMA_COLOR_TOKENS[useTheme().colorScheme];
  return (
    <ThemedText type="sm" className="py-2 text-center" style={{ color: lineSecondary }}>
      {t('当前为官方角色，暂不支持编辑')}
    </ThemedText>
  );
}

interface TemplateRolePageProps {
  template: LoadedTemplate;
  /** The id of the user's own copy of the template, for analytics. */
  roleId?: string;
  footer: React.ReactNode;
}

function TemplateRolePage({ template, roleId, footer }: TemplateRolePageProps) {
  const { t } = useTranslation();
  // The name can be missing in the template. The empty default gives `shareRole` a string in that
  // case.
  const { templateId, avatar, name: characterName = '' } = template;
  const profile = useMemo(() => profileFromTemplate(template), [template]);
  const backgrounds = useMemo(() => resolveBackgrounds({ avatar }), [avatar]);
  return (
    <RoleProfilePreview
      backgrounds={backgrounds}
      profile={profile}
      onClose={goBackOrToTabs}
      headerRight={
        <RoleProfileChromeButton
          accessibilityLabel={t('分享')}
          onPress={() => void shareRole(templateId, t, { templateId, characterName, roleId })}
        >
          <ShareGlass size={40} />
        </RoleProfileChromeButton>
      }
      footer={footer}
    />
  );
}
