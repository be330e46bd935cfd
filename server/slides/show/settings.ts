/** Whether shows of a presentation begin again after their last slide. */

import { showSettings } from '../../../src/protocol/slides/show';
import type { Command } from '../../messages/commands';
import type { SlidesView } from '../SlidesView';
import type { StoredSlide } from '../stored';
import { editOf } from '../wholeSlides';

export interface ShowSettings {
	IsEndless: boolean;
	/** Seconds in between. */
	Pause: number;
}

/**
 * Seconds, and still allowed itself: 3600 passes, 3601 doesn't.
 */
const LONGEST_PAUSE = 3600;

/**
 * One stored number holds both settings: undefined means no repeating, while 0 repeats without a
 * pause.
 */
export function settingsOf({ repeat }: StoredSlide): ShowSettings {
	return { IsEndless: repeat !== undefined, Pause: repeat ?? 0 };
}

/**
 * The way back from settingsOf. A pause is dropped when the show isn't endless.
 */
export function repeatOf({ IsEndless, Pause }: ShowSettings): number | undefined {
	return IsEndless ? Pause : undefined;
}

type Arguments = Partial<Record<keyof ShowSettings, { value?: unknown }>> | undefined;

/** What isn't given stays as it is. */
export const showCommands: [string, Command<SlidesView>][] = [
	[
		showSettings,
		(view, args) => {
			const { document } = view;
			const { IsEndless, Pause } = (args as Arguments) ?? {};
			// A pause that isn't given counts as 0 here only to pass the check.
			const pause = Number(Pause?.value ?? 0);
			if (!Number.isInteger(pause) || pause < 0 || pause > LONGEST_PAUSE) return false;
			// Just the given settings are handed on, so a lone IsEndless can't reset the pause.
			document.setShowSettings(editOf(view), {
				...(IsEndless && { IsEndless: String(IsEndless.value) === 'true' }),
				...(Pause && { Pause: pause }),
			});
		},
	],
];
