import pLimit from 'p-limit';
import { videoLoggerSystem } from '../../../clients/call';
import { screenShareAudioMixingManager as manager, NoiseCancellationWrapper } from '../optionalLibraries';

const logger = videoLoggerSystem.getLogger('useScreenShareAudioMixing');

/** Mixes a shared screen's sound into the published one. Noise cancellation would remove it, so that is off meanwhile. */
export class ScreenShareAudioMix {
  private isWanted = false;
  private isMixing = false;
  private wasCancellingNoise = false;
  /** Changes take turns, so a stop that comes during a start takes effect after it. */
  private readonly inTurn = pLimit(1);

  want(isWanted: boolean) {
    this.isWanted = isWanted;
    void this.inTurn(async () => {
      if (this.isWanted !== this.isMixing) await (this.isWanted ? this.start() : this.stop());
    });
  }

  /** Stops without a word in the log. */
  end() {
    this.isWanted = false;
    void this.inTurn(async () => {
      if (!this.isMixing) return;
      this.isMixing = false;
      manager.stopScreenShareAudioMixing().catch(() => {});
      await this.restoreNoiseCancellation();
    });
  }

  private async start() {
    this.wasCancellingNoise = await disableNoiseCancellation();
    logger.info('Starting screen share audio mixing');
    try {
      await manager.startScreenShareAudioMixing();
      this.isMixing = true;
    } catch (error) {
      logger.warn('Failed to start screen share audio mixing', error);
      await this.restoreAndTell();
    }
  }

  private async stop() {
    logger.info('Stopping screen share audio mixing');
    try {
      await manager.stopScreenShareAudioMixing();
      this.isMixing = false;
      await this.restoreAndTell();
    } catch (error) {
      logger.warn('Failed to stop screen share audio mixing', error);
    }
  }

  private async restoreAndTell() {
    if (await this.restoreNoiseCancellation())
      logger.info('Noise cancellation re-enabled after screen share audio');
  }

  private async restoreNoiseCancellation() {
    if (!this.wasCancellingNoise) return false;
    this.wasCancellingNoise = false;
    try {
      await NoiseCancellationWrapper.getInstance().enable();
      return true;
    } catch {
      return false;
    }
  }
}

/** Answers whether it was on. */
async function disableNoiseCancellation() {
  try {
    const noiseCancellation = NoiseCancellationWrapper.getInstance();
    if (!(await noiseCancellation.isEnabled())) return false;
    await noiseCancellation.disable();
    logger.info('Noise cancellation disabled for screen share audio');
    return true;
  } catch {
    return false;
  }
}
