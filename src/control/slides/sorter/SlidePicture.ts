/** The picture of a slide in the list. Its parent is the slide's frame. */
export interface SlidePicture extends HTMLImageElement {
	/** The id of the slide's page, which it has wherever it goes. */
	_part: string;
	/** It shows how the slide looks now. */
	fetched: boolean;
	/** Which sign stands in for the picture until it comes. */
	placeholderName: '' | 'previewSmile' | 'previewImg';
	/** What its labels and its classes have been made from. */
	_label: string;
	_marks: number;
	/** The ids of other people's views that are on the slide. */
	_people: readonly number[];
}

export function frameOf(picture: SlidePicture): HTMLElement {
	return picture.parentElement!;
}
