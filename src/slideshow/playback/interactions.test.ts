import { expect, test, vi } from 'vitest';
import { app } from '../../core/app';
import { interactions } from './interactions';

test('a link on a slide leads to a page or to a slide that is open, and nowhere else', () => {
	const opened = vi.spyOn(window, 'open').mockReturnValue(null);
	vi.spyOn(app.console, 'warn').mockReturnValue();
	const goTo = vi.fn();
	const presenter = {
		_presentationInfo: { slides: [{ hash: 'a' }, { hash: 'b' }, { hash: 'c' }] },
		getLastOpenSlide: () => 1,
		takeOwnStep: () => true,
	};
	const links = ['https://a.example/', 'javascript:alert(1)', 'file:///etc/passwd', '#b', '#c', '#gone'];
	for (const link of links) {
		interactions.followLink.call({ presenter, goTo, currentSlideIndex: 0 } as never, link);
	}
	expect(opened.mock.calls).toEqual([['https://a.example/', '_blank', 'noopener']]);
	expect(goTo.mock.calls).toEqual([[1, false]]);
});
