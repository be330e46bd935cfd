/*
 * Sends links of several kinds through followLink, with window.open and goTo replaced by spies,
 * and checks which of them get through.
 */
import { expect, test, vi } from 'vitest';
import { app } from '../../core/app';
import { SlideShowNavigator } from './SlideShowNavigator';

test('a link on a slide leads to a page or to a slide that is open, and nowhere else', () => {
	const opened = vi.spyOn(window, 'open').mockReturnValue(null);
	vi.spyOn(app.console, 'warn').mockReturnValue();
	const goTo = vi.fn();
	const presenter = {
		_presentationInfo: { slides: [{ hash: 'a' }, { hash: 'b' }, { hash: 'c' }] },
		// Index 1 is the last slide open to a jump: '#b' is found there, '#c' at 2 lies beyond it,
		// and '#gone' is found nowhere and gives -1.
		getLastOpenSlide: () => 1,
		takeOwnStep: () => true,
	};
	const navigator = Object.assign(new SlideShowNavigator({} as never), { goTo, currentSlideIndex: 0 });
	navigator.setPresenter(presenter as never);
	const links = [
		'https://a.example/',
		'mailto:ada@a.example',
		'javascript:alert(1)',
		'file:///etc/passwd',
		'#b',
		'#c',
		'#gone',
	];
	for (const link of links) navigator.followLink(link);
	// Relies on the order above: the first two links are the ones to open.
	expect(opened.mock.calls.map(([address]) => address)).toEqual(links.slice(0, 2));
	expect(opened).toHaveBeenCalledWith(links[0], '_blank', 'noopener');
	expect(goTo.mock.calls).toEqual([[1, false]]);
});
