/**
 * Runs in the file of a show and turns its slides, by keys and clicks. The address says at which slide to begin, as
 * "StartSlideNumber=2": the presentation's third, whether or not those before it are hidden.
 */
{
	/** The last one says that the show is over. */
	const slides = /** @type {SVGElement[]} */ ([...document.querySelectorAll('[data-number]')]);
	const start = Number(new URLSearchParams(location.search).get('StartSlideNumber')) || 0;
	let shown = slides.findIndex(({ dataset }) => Number(dataset.number) >= start);

	/** @param {number} index */
	const show = (index) => {
		shown = Math.max(0, Math.min(index, slides.length - 1));
		for (const [i, slide] of slides.entries()) slide.setAttribute('display', i === shown ? 'inline' : 'none');
	};
	const next = () => show(shown + 1);
	const previous = () => show(shown - 1);

	/** The editor plays it in a frame of its own, or has made room for it. */
	const end = () => {
		if (!frameElement?.classList.contains('tarnel-slideshow')) history.back();
		else if (parent.document.fullscreenElement) parent.document.exitFullscreen();
	};

	/** @type {[keys: string[], run: () => void][]} */
	const keys = [
		[['ArrowRight', 'ArrowDown', 'PageDown', ' ', 'Enter', 'n'], next],
		[['ArrowLeft', 'ArrowUp', 'PageUp', 'Backspace', 'p'], previous],
		[['Home'], () => show(0)],
		[['End'], () => show(slides.length - 2)],
		[['Escape'], end],
	];

	/**
	 * Links to other pages are the browser's. True when it was one.
	 * @param {Event} event
	 */
	const followLink = ({ target }) => {
		const link = /** @type {SVGElement | null} */ (/** @type {Element} */ (target).closest('a, [data-to]'));
		const to = link?.dataset.to;
		if (to) show(slides.findIndex(({ dataset }) => Number(dataset.number) >= Number(to)));
		return link !== null;
	};

	addEventListener('keydown', (event) => {
		if (event.key === 'Enter' && event.target instanceof Element && followLink(event)) return;
		const [, run] = keys.find(([names]) => names.includes(event.key)) ?? [];
		if (!run || event.ctrlKey || event.altKey || event.metaKey) return;
		event.preventDefault();
		run();
	});
	addEventListener('click', (event) => {
		if (followLink(event)) return;
		if (shown === slides.length - 1) end();
		else next();
	});
	show(shown);
}
