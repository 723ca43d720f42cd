import { useCallback, useRef } from 'react';
import type { Message } from '../../../clients/chat';

/**
 * Gives what was last drawn for a message. What is chosen in the overlay runs later, and a recycled row may show
 * another message by then: with a new message comes a new function, and the old one keeps to its own.
 */
export function useSceneOfMessage<Scene extends { message: Message }>(scene: Scene): () => Scene {
  const held = useRef({ scene });
  if (held.current.scene.message.id !== scene.message.id) held.current = { scene };
  const own = held.current;
  own.scene = scene;
  return useCallback(() => own.scene, [own]);
}
