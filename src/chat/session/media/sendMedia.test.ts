import { AxiosError, type AxiosResponse } from 'axios';
import {
  isMessageReadyForAi,
  messageIdsWithRunningUpload,
  pollResult,
  postAiImageUnderstand,
  postAiVoiceUnderstand,
} from '@/ai';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { i18n } from '@/core/i18n';
import { copyPhotoWithoutMetadata, INVALID_IMAGE_TEXT, processImage } from '@/core/media';
import { checkImage, uploadAudioFile, uploadImage } from '@/core/uploads';
import {
  parseMessageContent,
  type UserImageMessageContent,
  type UserVoiceMessageContent,
} from '@/model';
import { files } from '@/platform/files';
import type { MetadataFreeImageUri } from '@/platform/images';
import { toast } from '@/platform/toast';
import { closeDatabase, getDatabase, MessageRepository } from '@/store';
import { markDatabaseInitialized } from '@/store/db/connection';
import { deleteAllChatMessages, SyncService } from '@/store/sync';
import { createUserTextMessage } from '@/store/sync/testing';
import type { ChatController } from '../ChatController';
import { chooseRepliesToRequest } from '../replies/replyAttempts';
import { deleteMessage } from '../sending/editMessages';
import { storeMessages } from '../sending/storeMessages';
import { openTestChat, PagedFakeChatServer, signInWithTestChat } from '../testing';
import { addMediaToRoleChat } from './addMediaToRoleChat';
import { createMediaToTextConverter } from './createMediaToTextConverter';
import { sendImage, sendMediaWithoutModeration, type MediaSendingContext } from './sendMedia';
import { updateRecognitionMessage } from './updateRecognitionMessage';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/platform/audio', () => ({
  ...jest.requireActual('@/platform/audio/soundPaths'),
  checkLocalFileExists: async (uri: string) => !uri.includes('lost'),
}));
jest.mock('@/core/media', () => ({
  ...jest.requireActual('@/core/media'),
  processImage: jest.fn(),
  copyPhotoWithoutMetadata: jest.fn(),
}));
jest.mock('@/platform/images', () => ({
  revokeBrowserImageUrl: jest.fn(),
}));
jest.mock('@/core/uploads', () => ({
  ...jest.requireActual('@/core/uploads'),
  checkImage: jest.fn(),
  uploadImage: jest.fn(),
  uploadAudioFile: jest.fn(),
}));
jest.mock('@/ai', () => ({
  ...jest.requireActual('@/ai'),
  pollResult: jest.fn(),
  postAiImageUnderstand: jest.fn(),
  postAiVoiceUnderstand: jest.fn(),
}));

// The test environment has no `createObjectURL`, so define one.
URL.createObjectURL = () => 'blob:picture';
URL.revokeObjectURL = () => undefined;

const { JobFailedError } = jest.requireActual<{ JobFailedError: typeof Error }>(
  '@/ai/jobs/jobErrors',
);
const stored = { success: true, file: { key: 'stored.jpg' } };
const requestReplies = jest.fn(async () => undefined);

let server: PagedFakeChatServer;
let chat: ChatController;
let sender: MediaSendingContext;

const createSender = (balance?: number): MediaSendingContext => ({
  chat,
  recognition: createMediaToTextConverter({
    updateRecognitionMessage: updateRecognitionMessage.bind(null, chat),
    refetchAssets: jest.fn(),
    handleGenerateWithReplyMode: requestReplies,
  }),
  requestReplies,
  addMessage: (content, type) => addMediaToRoleChat({ chat, balance }, content, type),
});

beforeEach(async () => {
  jest.clearAllMocks();
  server = new PagedFakeChatServer();
  await signInWithTestChat();
  chat = openTestChat();
  jest.mocked(processImage).mockResolvedValue({
    success: true,
    uri: 'small' as MetadataFreeImageUri,
    wasCompressed: true,
  });
  jest.mocked(copyPhotoWithoutMetadata).mockImplementation(async (uri) => ({
    uri: `drawn ${uri}` as MetadataFreeImageUri,
    width: 10,
    height: 10,
  }));
  jest.mocked(checkImage).mockResolvedValue({ ...stored, imageUrl: '' });
  jest.mocked(uploadImage).mockResolvedValue(stored);
  jest.mocked(uploadAudioFile).mockResolvedValue(stored);
  jest.mocked(postAiImageUnderstand).mockResolvedValue({ id: 'job' });
  jest.mocked(postAiVoiceUnderstand).mockResolvedValue({ id: 'job' });
  jest.mocked(pollResult).mockReset().mockResolvedValue('a cat');
  sender = createSender();
});

afterEach(() => void chat.close());

const settle = () => new Promise((resolve) => setTimeout(resolve, 50));
const shown = () => chat.getView().messages.map(({ content }) => parseMessageContent(content));
const onServer = () => [...server.messages.values()].map(({ content }) => content);

const recording: UserVoiceMessageContent = {
  type: 'user_voice',
  url: 'file:///documents/a.M4A',
  duration: 3,
};

it('uploads an image after moderation, and has the role reply after the recognition', async () => {
  jest.mocked(checkImage).mockImplementationOnce(async () => {
    expect(onServer()).toEqual([]);
    return { ...stored, imageUrl: '' };
  });
  const sending = sendImage(sender, 'picked');
  expect(shown()).toMatchObject([{ imageUri: 'picked', status: 'uploading' }]);
  expect(messageIdsWithRunningUpload.size).toBe(1);
  await sending;
  await settle();
  const understood = { status: 'completed', qiniuUrl: 'stored.jpg', completion: 'a cat' };
  expect(shown()).toMatchObject([{ ...understood, imageUri: 'small' }]);
  expect(onServer()).toMatchObject([{ ...understood, imageUri: 'stored.jpg' }]);
  expect(uploadImage).not.toHaveBeenCalled();
  expect(requestReplies).toHaveBeenCalledTimes(1);
  expect(messageIdsWithRunningUpload.size).toBe(0);
});

it('redraws small images, too, which removes the location', async () => {
  const small = { success: true, uri: 'picked', wasCompressed: false } as const;
  jest.mocked(processImage).mockResolvedValueOnce(small);
  jest
    .mocked(copyPhotoWithoutMetadata)
    .mockResolvedValueOnce({ uri: 'drawn' as MetadataFreeImageUri, width: 10, height: 10 });
  await sendImage(sender, 'picked');
  expect(checkImage).toHaveBeenCalledWith('drawn');
});

it('does not send a file that is no image', async () => {
  const file = { success: true, uri: 'picked', wasCompressed: false } as const;
  jest.mocked(processImage).mockResolvedValueOnce(file);
  jest.mocked(copyPhotoWithoutMetadata).mockRejectedValueOnce(new Error('no pixels'));
  await sendImage(sender, 'picked');
  expect(checkImage).not.toHaveBeenCalled();
  expect(shown()).toMatchObject([{ status: 'failed', errorMsg: i18n.t(INVALID_IMAGE_TEXT) }]);
});

it('keeps a copy of an image that could not be sent until a retry succeeds', async () => {
  const picked = `${files.cacheDirectory}picked.jpg`;
  await files.writeText(picked, 'a cat');
  jest.mocked(processImage).mockResolvedValueOnce({
    success: true,
    uri: picked as MetadataFreeImageUri,
    wasCompressed: true,
  });
  const failure = new AxiosError('Request failed with status code 502');
  failure.response = { status: 502, data: '<html>' } as AxiosResponse;
  jest.mocked(checkImage).mockRejectedValueOnce(failure);
  await sendImage(sender, picked);
  // Simulate a reload of the page, after which the picked file no longer exists. The app must then
  // use its own copy.
  await files.delete(picked);
  const [image] = shown() as UserImageMessageContent[];
  expect(image).toMatchObject({ status: 'failed', errorMsg: i18n.t('图片发送失败') });
  expect(await files.readText(image!.imageUri!)).toBe('a cat');

  const { id } = chat.getView().messages[0]!;
  expect(await sender.recognition.retryRecognition(id, 'user_image')).toBe('recognized');
  expect(processImage).toHaveBeenLastCalledWith(
    `blob:picture#${image!.imageUri}`,
    expect.anything(),
  );
  await settle();
  expect(await files.getInfo(image!.imageUri!)).toEqual({ exists: false });
});

it.each([
  ['before its moderation', { auditPending: true }, checkImage],
  ['after its moderation', {}, uploadImage],
])('redraws an image that the app left behind %s, before a retry sends it', async (...row) => {
  const [, fields, send] = row;
  const small = { success: true, uri: 'original', wasCompressed: false } as const;
  jest.mocked(processImage).mockResolvedValueOnce(small);
  const left = { type: 'user_image', imageUri: 'original', status: 'failed', ...fields };
  await storeMessages(chat, [createUserTextMessage('m', { content: JSON.stringify(left) })]);
  expect(await sender.recognition.retryRecognition('m', 'user_image')).toBe('recognized');
  expect(jest.mocked(send).mock.calls).toEqual([['drawn original']]);
});

it.each([
  ['removed from a 1:1 chat', (id: string) => chat.removeMessages([id]), []],
  [
    'marked as failed in a group',
    undefined,
    [{ status: 'failed', errorMsg: i18n.t('图片包含敏感内容，请重新选择') }],
  ],
])('a retried image that moderation refuses is %s', async (_, removeLocalMessage, expected) => {
  const left = { type: 'user_image', imageUri: 'original', status: 'failed', auditPending: true };
  const message = createUserTextMessage('m', { content: JSON.stringify(left) });
  chat.setMessages([message]);
  await storeMessages(chat, [message]);
  jest.mocked(checkImage).mockResolvedValueOnce({ ...stored, success: false, imageUrl: '' });
  const { retryRecognition } = createMediaToTextConverter({
    updateRecognitionMessage: updateRecognitionMessage.bind(null, chat),
    refetchAssets: jest.fn(),
    handleGenerateWithReplyMode: requestReplies,
    removeLocalMessage,
  });
  expect(await retryRecognition('m', 'user_image')).toBe('failed');
  expect(shown()).toMatchObject(expected);
  expect(toast.error).toHaveBeenCalledTimes(1);
});

it('uploads a recording after its recognition, with the text', async () => {
  jest.mocked(pollResult).mockImplementationOnce(async () => {
    await settle();
    expect(onServer()).toEqual([]);
    return 'hello';
  });
  expect(await sendMediaWithoutModeration(sender, recording)).toBe(true);
  await settle();
  await settle();
  expect(uploadAudioFile).toHaveBeenCalledWith(recording.url, 'documents/a.M4A', 'audio/m4a');
  expect(postAiVoiceUnderstand).toHaveBeenCalledWith(stored.file, 'M4A', expect.any(String));
  expect(onServer()).toMatchObject([
    { type: 'voice_message', content: 'hello', remoteUrl: 'stored.jpg' },
  ]);
});

it.each([
  [
    'the upload fails',
    () => jest.mocked(uploadAudioFile).mockRejectedValueOnce(new Error('File not found')),
    'Voice message not sent',
    1,
  ],
  [
    'the recognition fails',
    () => jest.mocked(pollResult).mockRejectedValueOnce(new JobFailedError('x')),
    'x',
    2,
  ],
  [
    'the recognition times out',
    () => jest.mocked(pollResult).mockRejectedValueOnce(new Error('请求超时')),
    'The reply took too long. Please try again.',
    1,
  ],
])('a recording can be retried if %s', async (_, fail, errorMsg, jobs) => {
  fail();
  await sendMediaWithoutModeration(sender, recording);
  await settle();
  expect(shown()).toMatchObject([{ status: 'failed', errorMsg }]);
  expect(requestReplies).not.toHaveBeenCalled();

  const { id } = chat.getView().messages[0]!;
  const retries = [1, 2].map(() => sender.recognition.retryRecognition(id, 'user_voice'));
  expect(await Promise.all(retries)).toEqual(['recognized', 'skipped']);
  await settle();
  expect(shown()).toMatchObject([{ status: 'completed', completion: 'a cat' }]);
  expect(postAiVoiceUnderstand).toHaveBeenCalledTimes(jobs);
  expect(server.arrivedIds).toEqual([id]);
  expect(requestReplies).toHaveBeenCalledTimes(1);
});

it('expects a reply to a recognized recording, even if the next one fails', async () => {
  jest
    .mocked(pollResult)
    .mockResolvedValueOnce('hello')
    .mockImplementationOnce(async () => {
      await settle();
      throw new JobFailedError('silence');
    });
  await Promise.all([1, 2].map(() => sendMediaWithoutModeration(sender, recording)));
  await settle();
  await settle();
  const { messages } = chat.getView();
  const understood = messages.filter(isMessageReadyForAi);
  expect([messages.length, understood.length]).toEqual([2, 1]);
  const due = chooseRepliesToRequest('chat', messages);
  expect(due).toMatchObject([{ messageId: understood[0]!.id }]);
});

it.each([
  [
    'deletes an image during its moderation',
    jest.mocked(checkImage) as jest.Mock,
    () => deleteMessage(chat, chat.getView().messages[0]!.id),
    () => sendImage(sender, 'picked'),
  ],
  [
    'signs out during the upload of a recording',
    jest.mocked(uploadAudioFile) as jest.Mock,
    abortAllRunningTasksOfSession,
    () => sendMediaWithoutModeration(sender, recording),
  ],
])('orders no recognition if the user %s', async (_, upload, interrupt, send) => {
  upload.mockImplementationOnce(async () => {
    interrupt();
    await settle();
    return stored;
  });
  await send();
  await settle();
  await settle();
  expect(upload).toHaveBeenCalledTimes(1);
  expect(postAiImageUnderstand).not.toHaveBeenCalled();
  expect(postAiVoiceUnderstand).not.toHaveBeenCalled();
});

it('does not restore an image in a chat that was cleared meanwhile', async () => {
  jest.mocked(pollResult).mockImplementationOnce(async () => {
    chat.close();
    await deleteAllChatMessages('chat');
    return 'a cat';
  });
  await sendImage(sender, 'picked');
  expect(await MessageRepository.getAllMessages('chat')).toEqual([]);
});

it('sends an image before the database is open', async () => {
  await closeDatabase();
  await sendImage(sender, 'picked');
  const understood = { status: 'completed', qiniuUrl: 'stored.jpg', completion: 'a cat' };
  expect(shown()).toMatchObject([understood]);
  expect(requestReplies).toHaveBeenCalledTimes(1);
  await getDatabase();
  markDatabaseInitialized();
  await SyncService.syncAllPending();
  expect(onServer()).toMatchObject([understood]);
  const [message] = await MessageRepository.getAllMessages('chat');
  expect(parseMessageContent(message!.content)).toMatchObject(understood);
});

it('removes refused images, and messages that could not be stored', async () => {
  jest.mocked(checkImage).mockResolvedValueOnce({ ...stored, success: false, imageUrl: '' });
  await sendImage(sender, 'picked');
  expect(toast.error).toHaveBeenLastCalledWith(i18n.t('图片包含敏感内容，请重新选择'));
  const write = jest.spyOn(MessageRepository, 'inTransaction').mockRejectedValue(new Error('full'));
  expect(await sendMediaWithoutModeration(sender, recording)).toBe(false);
  write.mockRestore();
  expect(toast.error).toHaveBeenCalledTimes(2);
  expect(chat.getView()).toMatchObject({ messages: [], unreadMessageIds: [] });
  await settle();
  expect(await MessageRepository.getAllMessages('chat')).toEqual([]);
});

it('refuses an image if the balance is too low, and stops after a sign-out', async () => {
  await sendImage(createSender(1), 'picked');
  expect(shown()).toEqual([]);
  jest.mocked(checkImage).mockImplementationOnce(async () => {
    abortAllRunningTasksOfSession();
    return { ...stored, imageUrl: '' };
  });
  await sendImage(createSender(2), 'picked');
  expect(shown()).toMatchObject([{ status: 'uploading' }]);
  expect(postAiImageUnderstand).not.toHaveBeenCalled();
});
