/** Shows a new user around the home page. */
export const guide = {
  name: 'workbenchKey',
  guideList: [
    {
      el: '.header .guide1',
      title: '扫一扫',
      tips: '扫描设备唯一标识卡上的二维码，可以查看设备信息，进行快速报修、临时点检等操作',
    },
    {
      el: '.header .guide2',
      title: '内部报修',
      tips: '在此处提报内部维修单，提报后企业内部维修团队可以进行接单、维修等操作',
    },
    {
      el: '.guide3',
      title: '常用操作',
      tips: '此处可以执行一些审批、点检、巡检、保养等操作、支持自定义操作功能',
    },
    {
      el: '.header .guide4',
      title: '外部报修',
      tips: '您可在此处提报委外维修单，提报后平台将会指派维修师傅进行维修',
    },
  ],
}
