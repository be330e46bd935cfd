import { BaseNode } from '../timing/BaseNode';

/** Tells a video what to do. It takes no time. */
export class AnimationCommandNode extends BaseNode {
	protected override onActivate(): void {
		const { targetElement = '', command, mediaTime } = this.info;
		const player = this.slide.playerOf(targetElement);
		if (command === 'Play') player?.playFrom(Number(mediaTime) || 0);
		else if (command === 'TogglePause') player?.handleClick();
		else if (command === 'Stop') player?.stop();
		this.scheduleDeactivation(0);
	}

	protected override onStop(): void {}
	/** Who steps back sees the video go on. */
	override removeEffect(): void {}
}
