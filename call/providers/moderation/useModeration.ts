import pLimit from 'p-limit';
import { use, useEffect, useState } from 'react';
import type { Call } from '../../../clients/call';
import { useCall } from '../bindings/contexts';
import { type BackgroundFilters, BackgroundFiltersContext } from '../filters/BackgroundFilters';
import type { BackgroundFilter } from '../filters/CameraFilters';

export interface ModerationOptions {
  /** How many milliseconds the blur stays; 5000 unless given. With 0 it stays until another filter is chosen. */
  duration?: number;
}

const turnCameraOff = (call: Call) =>
  call.camera.disable().catch((error) => console.error('Failed to disable camera', error));

/** Its steps run one after another, so that a slow one cannot undo a later one. */
class Moderation {
  private readonly inTurn = pLimit(1);
  private timer?: ReturnType<typeof setTimeout>;
  private isBlurred = false;
  private ownChoice?: BackgroundFilter;

  blur(call: Call, filters: BackgroundFilters, duration: number): void {
    clearTimeout(this.timer);
    const current = filters.currentBackgroundFilter;
    // The blur of an earlier order is not the user's choice.
    if (!this.isBlurred || current?.blur !== 'heavy') this.ownChoice = current;
    void this.inTurn(async () => {
      clearTimeout(this.timer);
      try {
        await filters.applyVideoBlurFilter('heavy');
      } catch {
        return turnCameraOff(call);
      }
      this.isBlurred = true;
      if (duration > 0) this.timer = setTimeout(() => this.inTurn(() => this.restore(filters)), duration);
    });
  }

  end(): void {
    void this.inTurn(async () => {
      clearTimeout(this.timer);
      this.isBlurred = false;
    });
  }

  private async restore(filters: BackgroundFilters): Promise<void> {
    const { blur, image } = this.ownChoice ?? {};
    try {
      if (blur) await filters.applyBackgroundBlurFilter(blur);
      else if (image) await filters.applyBackgroundImageFilter(image);
      else filters.disableAllFilters();
      this.isBlurred = false;
    } catch (error) {
      console.error('Failed to restore pre-moderation effect', error);
    }
  }
}

/** Obeys the service's order to blur the own picture. Without background filters the camera goes off, and stays so. */
export function useModeration({ duration = 5000 }: ModerationOptions = {}): void {
  const call = useCall();
  const filters = use(BackgroundFiltersContext);
  const [moderation] = useState(() => new Moderation());

  useEffect(
    () =>
      call?.on('call.moderation_blur', () => {
        if (filters?.isSupported) moderation.blur(call, filters, duration);
        else void turnCameraOff(call);
      }),
    [call, duration, filters, moderation],
  );

  // Also with another call, which must not get the filter of the one before.
  useEffect(() => call && (() => moderation.end()), [call, moderation]);
}
