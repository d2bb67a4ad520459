import type { SimulatedUser } from './SimulatedUser';

/** Opens the chat with Noa from the list of chats and closes the guide. */
export async function openFirstChat(user: SimulatedUser): Promise<void> {
  await user.press('Messages');
  await user.press('Noa');
  await user.press('Close');
  await user.find('Message...');
}

export async function sendMessage(user: SimulatedUser, text: string): Promise<void> {
  await user.type('Message...', text);
  await user.press('Send');
}

export async function waitForReply(user: SimulatedUser): Promise<void> {
  await user.find(/Noa is typing/);
  await user.waitUntilGone(/Noa is typing/);
}
