/*
 * Checks incoming JSON text against a zod shape and returns the typed message, or `undefined`.
 * `read` does the work for both exported functions, which differ only in the shape they pass.
 */
import { z } from 'zod';
import type { ToRoom } from '@/platform/call-room/wire';

const toRoomShape: z.ZodType<ToRoom> = z.discriminatedUnion('type', [
  z.object({
    type: z.literal('enter'),
    sdkAppId: z.number(),
    userId: z.string(),
    userSig: z.string(),
    roomId: z.number(),
    received: z.number(),
  }),
  z.object({ type: z.literal('command'), cmdId: z.number(), message: z.string() }),
  z.object({ type: z.literal('played'), id: z.string() }),
  z.object({ type: z.literal('leave') }),
]);

/** What the app asks of the agent. */
const commandShape = z.discriminatedUnion('type', [
  z.object({ type: z.literal(20000), payload: z.object({ message: z.string().trim().min(1) }) }),
  z.object({ type: z.literal(20001) }),
]);

function read<T>(shape: z.ZodType<T>, text: string): T | undefined {
  try {
    // `JSON.parse` throws on malformed JSON and `shape.parse` on a wrong shape, so one `catch`
    // covers both.
    return shape.parse(JSON.parse(text));
  } catch {
    return undefined;
  }
}

/** Nothing for what is no message of the room. */
export const readRoomMessage = (text: string) => read(toRoomShape, text);
export const readAgentCommand = (text: string) => read(commandShape, text);
