import { z } from 'zod';
import { callRecordActionSchema, userImageActionSchema } from './actions';
import { messageActionSchema } from './composed';

const decisionSchema = z.enum(['accept', 'reject']);

/** All actions that a parsed reply of the AI can contain. */
export const aiActionSchema = z.discriminatedUnion('type', [
  ...messageActionSchema.options,
  z.object({ type: z.literal('change_music'), song_name: z.string() }),
  z.object({ type: z.literal('create_memory'), memory_content: z.string() }),
  z.object({ type: z.literal('create_countdown'), title: z.string(), date: z.string() }),
  userImageActionSchema,
  z.object({ type: z.literal('ai_image'), description: z.string() }),
  callRecordActionSchema,
  z.object({ type: z.literal('waimai_request'), productInfo: z.string(), amount: z.number() }),
  z.object({
    type: z.literal('waimai_response'),
    status: z.enum(['paid', 'rejected']),
    for_timestamp: z.number(),
  }),
  z.object({ type: z.literal('video_call_request') }),
  z.object({ type: z.literal('video_call_response'), decision: decisionSchema }),
  z.object({
    type: z.literal('wx_post'),
    post_type: z.enum(['text', 'image']),
    post_content: z.string(),
    image: z.string().optional(),
  }),
  z.object({ type: z.literal('wx_comment'), id: z.string(), comment_content: z.string() }),
  z.object({ type: z.literal('wx_like'), id: z.string() }),
  z.object({ type: z.literal('friend_request_response'), decision: decisionSchema }),
  z.object({ type: z.literal('change_avatar'), name: z.string() }),
  z.object({
    type: z.literal('share_link'),
    title: z.string(),
    description: z.string(),
    source_name: z.string(),
    content: z.string(),
  }),
  z.object({ type: z.literal('accept_transfer'), for_timestamp: z.number() }),
  z.object({ type: z.literal('decline_transfer'), for_timestamp: z.number() }),
  z.object({ type: z.literal('format_error'), content: z.string() }),
  z.object({ type: z.literal('image_url'), image_url: z.object({ url: z.string() }) }),
  z.object({ type: z.literal('update_status'), status_text: z.string(), is_busy: z.boolean() }),
  z.object({ type: z.literal('block_user') }),
]);
