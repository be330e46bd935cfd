/** How all pages of ours look. */

import './pages.css';

const { dataset } = document.documentElement;
// The editor says in which theme it shows a page. Others go by the system.
dataset.theme ||= matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
