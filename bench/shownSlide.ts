/** Runs in the page: a show in the client that runs there. */

import type { AppState } from '../src/core/app';
import type { SlideShowPresenter } from '../src/slideshow/presenter/SlideShowPresenter';

export interface Client {
	app: AppState;
}

export async function until<Value>(look: () => Value, pause = 50): Promise<NonNullable<Value>> {
	for (;;) {
		const value = look();
		if (value) return value;
		await new Promise((later) => setTimeout(later, pause));
	}
}

/** Once its first slide stands. */
export async function beginShow({ app }: Client): Promise<SlideShowPresenter> {
	const presenter = await until(() => app.map?.slideShowPresenter as SlideShowPresenter | undefined);
	const isThere = new Promise((there) => app.map.on('transitionend', there));
	app.map.fire('newpresentinwindow', { startSlideNumber: 0 });
	await isThere;
	presenter._slideRenderer!.renderPendingFrame();
	return presenter;
}
